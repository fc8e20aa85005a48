// What keeps the player from acting during a level, and how it ends. Time that they pay for must stand still.
#pragma once

#include <functional>

#include "engine/app/app.h"
#include "game/data/ids/item_ids.h"
#include "game/data/services.h"
#include "game/map/launcher.h"
#include "game/map/levels/level.h"
#include "game/map/quests/tutorial.h"

struct Interruption {
    const char* name;
    std::function<void()> begin, end;
};

inline const Interruption kInterruptions[] = {
    {"minimised", [] { App::Pause(true); },
     [] {
         App::Pause(false);
         CallOperation("WndHOPause.BtnPlay", {});
     }},
    {"pause", [] { Levels::Running()->BtnPause(); }, [] { CallOperation("WndHOPause.BtnPlay", {}); }},
    {"an item's page", [] { Launcher::PrefabWndDirectory(GameCoreData::ItemID::kCandles); },
     [] { CallOperation("WndDirectory.BtnClose", {}); }},
    {"lesson", [] { Say("SEQ_10_TUTORIAL_2"); }, [] { GameCoreData::GetWndTutorial()->Close(); }},
    {"a message of the platform", [] { GameCoreData::bQORNMaximized = true; },
     [] { GameCoreData::bQORNMaximized = false; }},
};
