// The kit: menus with lives, gems and boosts of their own, which an author may put around a board. What it counts
// belongs to the device (engine/device/preferences.h), not to the player's progress. The game's own templates show
// none of it.
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/component.h"

enum class BoostType {
    ExtraMoves,
    Packages,
    Stripes,
    ExtraTime,
    Bomb,
    Colorful_bomb,
    Hand,
    Random_color,
    None
};

std::string_view NameOf(BoostType type);  // its stock is kept under this name

// The kit's counters; one object of the scene has them.
class InitScript : public Component {
public:
    int CapOfLife = 5, FirstGems = 0;  // of a player who starts
    std::string RateURL;

    static Ref<InitScript> Instance();

    int GetLife();  // never more than CapOfLife
    void SpendLife(int count);
    void RestoreLifes();
    int Gems() const;
    void SpendGems(int count);
    void BuyBoost(BoostType type, int count);  // it is paid already
    static void SpendBoost(BoostType type);

    void Awake() override;
};
