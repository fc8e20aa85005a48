#include "game/flow/start/game_data.h"

#include <any>
#include <utility>
#include <vector>

#include "game/data/bank.h"
#include "game/data/battle_pass.h"
#include "game/data/collections.h"
#include "game/data/encounters.h"
#include "game/data/factions.h"
#include "game/data/formatting.h"
#include "game/data/general.h"
#include "game/data/item_facts.h"
#include "game/data/items.h"
#include "game/data/level_up.h"
#include "game/data/location_rules.h"
#include "game/data/locations.h"
#include "game/data/log_names.h"
#include "game/data/login_reward.h"
#include "game/data/match_pairs.h"
#include "game/data/player.h"
#include "game/data/services.h"
#include "game/data/settings.h"
#include "game/data/shop.h"
#include "game/data/tasks.h"
#include "game/flow/media/bundles.h"
#include "game/flow/start/game_flow.h"
#include "game/flow/start/platform.h"

namespace GameCoreData {

namespace {

constexpr std::string_view kTables = "xml_short";

Bundle OpenDeliveredTables() {
    const std::string file = Glue::DynXmlShortFileName();
    return file.empty() ? Bundle() : Bundle::Open(file, kTables);
}

// The shipped tables of the player's A/B variant.
Bundle OpenVariantsTables() {
    const Files::Path folder = StreamingAssets() / "dynamic" / Text::Cat("ab", ab_group);
    return Bundle::Open(folder / Text::Cat(kTables, ".zip"), kTables);
}

}  // namespace

Bundle OpenStartUpBundle(std::string_view bundle_name) {
    if (const Bundle open = BundleAssetManager::Named(bundle_name)) return open;
    if (bundle_name == kTables) {
        if (const Bundle delivered = OpenDeliveredTables()) return delivered;  // newer than those shipped
        if (const Bundle variant = bCheatABEnabled ? OpenVariantsTables() : Bundle()) return variant;
    }
    return AssetBundleLoadFromStreaming(bundle_name);
}

void ReloadABXmlShort() {
    Bundle current = BundleAssetManager::Named(kTables);
    // The delivered tables belong to the variant that the player tested before.
    if (!(bCheatABEnabled ? OpenVariantsTables() : OpenDeliveredTables())) return;
    current.Close();
    // Windows and the map still point to their rows, so the old tables are kept until the program ends.
    static std::vector<std::any> old_tables;
    const auto forget = [](auto&... tables) {
        (old_tables.emplace_back(std::exchange(tables, std::nullopt)), ...);
    };
    forget(lstCollectionItem, lstGameChar, lstAuctionItem, lstGameItem, lstBankSlot, lstResItemExtra,
           dicHOData, lstHuntData, lstTaskData, TrailerData, lstLevelUpData, lstLoginRewardData,
           lstBattlePass, lstMatchPairsData, lstPoisonData, FactionsData, GameMode2MasteryLevelList,
           lstHOUnlockLevel, lstHOFactionBadges, XMLGeneralData, dicLogItemData, dicQORNLogID2Name,
           InvItemChargesListScenery, InvItemChargesListProf, lstHOAnomalyEffect);
    old_tables.emplace_back(std::exchange(lstShopItemGroup, {}));  // filled again with the catalogue
}

void ReloadMapScene() {
    MapSceneReloadingNow = true;
    DbgLog("ReloadMapScene()");
    if (const Ref<GameFlow> flow = GetGameFlow()) flow->ReloadMap();
}

std::string GetPlayerName() {
    if (const auto name = Glue::GetPlayerName()) PlayerName = *name;
    return PlayerName.empty() ? GetTranslation("PLAYER_NAME") : PlayerName;
}

}  // namespace GameCoreData
