#include "game/data/player/perks.h"

#include "engine/base/lookup.h"

namespace GameCoreData {

namespace {
constexpr size_t kMostActive = 5;
}

bool PerkAvailableIs(int perk_id) {
    return perk_id >= 0 && perk_id < static_cast<int>(mapPerkAvailable.size()) && mapPerkAvailable[perk_id];
}

bool PerkActiveAdd(int perk_id) {
    if (lstPerkActive.size() >= kMostActive) return false;
    if (!PerkActiveIs(perk_id)) lstPerkActive.push_back(perk_id);
    return true;
}

void PerkActiveRemove(int perk_id) { std::erase(lstPerkActive, perk_id); }

bool PerkActiveIs(int perk_id) { return Contains(lstPerkActive, perk_id); }

}  // namespace GameCoreData
