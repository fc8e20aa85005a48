// What no loader can notice: a name in one table that no other table knows.
#include "tests/content/tables.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <functional>
#include <set>

namespace {

template <class Check>
void ForEachTable(Check check) {
    for (const auto& file : std::filesystem::recursive_directory_iterator(kTables)) {
        if (file.path().extension() != ".xml") continue;
        const auto path = std::filesystem::relative(file.path(), kTables).replace_extension();
        SCOPED_TRACE(path);
        check(path.string(), Table(path.string()));
    }
}

std::set<int> ItemIds() {
    std::set<int> ids;
    const auto items = Table("ItemData/itemdata_items");
    for (const auto row : items.child("Data").children("Item")) {
        EXPECT_TRUE(ids.insert(Number(row, "ID")).second)
            << "item " << Number(row, "ID") << " is there twice";
    }
    return ids;
}

}  // namespace

TEST(Tables, EveryTermHasATextInEveryLanguage) {
    std::ifstream file("content/xml_loc/texts/terms.tsv");
    std::set<std::string, std::less<>> terms;
    for (std::string row; std::getline(file, row);) {
        const bool gap = row.find("\t\t") != row.npos || row.ends_with('\t');
        EXPECT_TRUE(std::count(row.begin(), row.end(), '\t') == 9 && !gap) << row;
        EXPECT_TRUE(terms.insert(row.substr(0, row.find('\t'))).second) << "twice: " << row;
    }
    ForEachTable([&](const std::string& path, const pugi::xml_document& table) {
        if (path.starts_with("Log/")) return;
        for (const auto found :
             table.select_nodes("//@title|//@desc|//@desc_long|//Char/@name|//LEVEL/@TEXT|//TEXT/@*"
                                "|//Names/@Title|//Names/@Desc")) {
            EXPECT_TRUE(terms.contains(found.attribute().value())) << found.attribute().value();
        }
    });
}

TEST(Tables, EveryItemIsInTheCatalogue) {
    const auto ids = ItemIds();
    ForEachTable([&](const std::string& path, const pugi::xml_document& table) {
        const char* where =
            path.starts_with("ItemData/") || path.starts_with("HO/") ? "//Item/@ID" : "//Task/@icon";
        for (const std::string expression :
             {"//ItemReward/@ID", "//ItemReq/@ID", "//ItemFind/@ID", "//ItemRemove/@ID", "//SubItem/@id",
              "//Reward/@ID", "//@item_id", "//@ColAwardID", "//@key_id", "//FallItem/@id", "//ONCEITEM/@ID",
              "//Slot/Item/@ID", "//HelpReqList/Item/@ID", "//Level/Item/@ID", where}) {
            for (const auto found : table.select_nodes(expression.c_str())) {
                const int id = found.attribute().as_int();
                EXPECT_TRUE(id == 0 || ids.contains(id)) << expression << " " << id;
            }
        }
    });
}

// Where an item is bought in the middle of something, its price is in crystals, and gold counts as one for
// 500.
TEST(Tables, WhatIsBoughtOnTheWayIsNotFree) {
    const auto items = Table("ItemData/itemdata_items");
    std::set<int> bought;
    for (const char* path : {"Hunt/hunt_data", "Poison/poison_data", "ItemData/itemdata_collections"}) {
        const auto table = Table(path);
        for (const auto found : table.select_nodes("//ItemReq/@ID|//ReqInvItem/@item_id")) {
            bought.insert(found.attribute().as_int());
        }
    }
    for (int id = 3000; id < 3300; ++id) bought.insert(id);
    for (const auto row : items.child("Data").children("Item")) {
        if (!bought.contains(Number(row, "ID")) || Number(row, "in_shop", 1) == 0) continue;
        EXPECT_GE(Number(row, "price_crystals") + Number(row, "price_gold") / 500, 1)
            << "item " << Number(row, "ID");
    }
}

TEST(Tables, LevelsFollowEachOtherWithoutAGap) {
    for (const char* path : {"ExpLevel/explevel_data", "ExpLevel/explevel_data_old"}) {
        int level = 0;
        int64_t total = 0;
        const auto table = Table(path);
        for (const auto row : table.child("Data").children("LEVEL")) {
            EXPECT_EQ(Number(row, "ID"), ++level);
            EXPECT_GT(row.attribute("exp_points").as_llong(), total) << "level " << level;
            total = row.attribute("exp_points").as_llong();
        }
        EXPECT_EQ(level, 1000);
    }
}

TEST(Tables, DoorsNameTheSameLevelInBothTables) {
    const auto unlock = Table("HO/ho_unlock"), params = Table("HO/ho_params");
    for (const auto row : unlock.child("Data").children("Location")) {
        const auto place =
            params.child("Data").find_child_by_attribute("Location", "level_id", row.attribute("ID").value());
        EXPECT_EQ(Number(row, "PlayerLevel"), Number(place, "level_unlock")) << "place " << Number(row, "ID");
    }
}
