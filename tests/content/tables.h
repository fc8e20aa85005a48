// Reads the tables directly as XML, without the game's loaders.
#pragma once

#include <gtest/gtest.h>

#include <pugixml.hpp>
#include <string>
#include <string_view>

inline const std::string kTables = "content/xml_short/texts/";

inline pugi::xml_document Table(const std::string& path) {
    pugi::xml_document table;
    const auto result = table.load_file((kTables + path + ".xml").c_str());
    EXPECT_TRUE(result) << path << ": " << result.description() << " at byte " << result.offset;
    return table;
}

inline int Number(pugi::xml_node row, const char* name, int otherwise = 0) {
    return row.attribute(name).as_int(otherwise);
}
