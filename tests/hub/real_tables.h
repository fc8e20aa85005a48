// Loads the game's real tables.
#pragma once

#include <filesystem>

#include "engine/base/files.h"
#include "game/data/bank.h"
#include "game/data/battle_pass.h"
#include "game/data/collections.h"
#include "game/data/day_offers.h"
#include "game/data/encounters.h"
#include "game/data/factions.h"
#include "game/data/general.h"
#include "game/data/item_facts.h"
#include "game/data/items.h"
#include "game/data/journal.h"
#include "game/data/level_up.h"
#include "game/data/levels.h"
#include "game/data/location_rules.h"
#include "game/data/log_names.h"
#include "game/data/login_reward.h"
#include "game/data/lottery.h"
#include "game/data/match_pairs.h"
#include "game/data/shop.h"
#include "game/data/tasks.h"
#include "game/data/treasury.h"
#include "game/data/versions.h"
#include "tests/hub/asked.h"

// Copies the real tables to where the hub looks for them. Needs the project's folder as working directory.
inline void UseRealTables() {
    for (const auto& file : std::filesystem::recursive_directory_iterator("content/xml_short/texts")) {
        if (file.path().extension() != ".xml") continue;
        asked.texts[file.path().stem()] = Files::ReadPlain(file.path()).value();
    }
}

// Loads every table again.
inline void LoadAllTables() {
    using namespace GameCoreData;
    lstAuctionItem.reset();    // the catalogue loads these two
    lstHOUnlockLevel.reset();  // the locations load this one
    lstMatch3Drop.reset();
    for (const auto load : {LoadXmlGameItems,          LoadXmlCollectionItems, LoadXmlChargesItems,
                            LoadXmlGiftItems,          LoadXmlItemExtra,       LoadXmlGameChars,
                            LoadXmlBankData,           LoadXmlHOData,          LoadXmlHOMasteryModes,
                            LoadXmlAnomalyEffect,      LoadHOAdditionalReward, LoadXmlTaskData,
                            LoadXmlFactions,           LoadXmlGeneralData,     LoadXmlGeneralMatch3Data,
                            LoadXmlGeneralBlastData,   LoadXmlGeneralMMGData,  LoadXmlHuntData,
                            LoadXmlDailyTreasuresData, LoadXmlPoisonData,      LoadXmlTreasury,
                            LoadXmlLoginReward,        LoadXmlLottery,         LoadXmlJournal,
                            LoadXmlBattlePass,         LoadXmlMatchPairs,      LoadXmlLogItemName,
                            LoadXmlQORNLogItemName,    LoadXmlVersionData,     LoadXmlLevelUp,
                            LoadXmlTrailerData}) {
        load();
    }
    GetMatch3DropData();
    for (const bool old : {true, false}) {
        UseOldExpTable = old;
        ExpTableReset();
        ExpTableFill();
    }
}
