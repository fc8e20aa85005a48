#include "game/flow/start/game_data.h"

#include <any>
#include <utility>
#include <vector>

#include "game/data/daily/battle_pass.h"
#include "game/data/daily/login_reward.h"
#include "game/data/items/collections.h"
#include "game/data/items/item_facts.h"
#include "game/data/items/items.h"
#include "game/data/places/location_rules.h"
#include "game/data/places/locations.h"
#include "game/data/places/match_pairs.h"
#include "game/data/player/general.h"
#include "game/data/player/level_up.h"
#include "game/data/player/player.h"
#include "game/data/player/settings.h"
#include "game/data/services.h"
#include "game/data/story/encounters.h"
#include "game/data/story/factions.h"
#include "game/data/story/tasks.h"
#include "game/data/tools/formatting.h"
#include "game/data/tools/log_names.h"
#include "game/data/trade/bank.h"
#include "game/data/trade/shop.h"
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
