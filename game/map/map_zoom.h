// The map: the controller of the scene that stays loaded under all levels and windows. It is made of
// features, each with the operations and the state of its topic: map.registry.MapSubwndOpen(...),
// map.hud.UpdateHUD(). Here are only the frame's clock and the input block. What is remembered from run to
// run is GameCoreData::map_progress.
#pragma once

#include <memory>

#include "engine/scene/component.h"
#include "game/data/controllers.h"

class MapApplication;
class MapArrows;
class MapBreaches;
class MapCamera;
class MapDirector;
class MapEnergy;
class MapEventIcons;
class MapFlags;
class MapHud;
class MapHunts;
class MapInventory;
class MapNight;
class MapNotifications;
class MapOffers;
class MapPoisons;
class MapRegistry;
class MapRewards;
class MapSounds;
class MapStartup;
class MapStore;
class MapTaskPanel;
class MapTasks;
class MapTrailers;

class MapZoom : public Component {
    struct Features;
    const std::unique_ptr<Features> features_;

public:
    static constexpr int kFrameOrder = 20;  // before levels and windows

    MapStartup& startup;          // how the map comes to life, and since when it lives
    MapRegistry& registry;        // what covers the map, and whether a window may open
    MapDirector& director;        // what is shown next while the map is free
    MapCamera& camera;            // its place and zoom, and the fingers that move it
    MapHud& hud;                  // counters, bars, badges, marks of places
    MapEnergy& energy;            // comes back with time
    MapFlags& flags;              // of the factions
    MapStore& store;              // what was bought for money
    MapOffers& offers;            // what the platform offers and the player accepts
    MapApplication& application;  // pauses, memory, rotation, keys
    MapSounds& sounds;
    MapRewards& rewards;              // what the player gets, on its way to him
    MapInventory& inventory;          // what he gets, uses and buys
    MapTasks& tasks;                  // quests
    MapTaskPanel& task_panel;         // their column
    MapEventIcons& event_icons;       // the column of live events
    MapArrows& arrows;                // where to go
    MapTrailers& trailers;            // films, and people who wait
    MapHunts& hunts;                  // what hides on the cobbles
    MapBreaches& breaches;            // cracks
    MapPoisons& poisons;              // places that fall ill
    MapNight& night;                  // the other side of the town
    MapNotifications& notifications;  // messages while the game is closed

    double SysCurTime = 0;  // GameCoreData::GetSysCurTime in this frame

    // While somebody blocks them, buttons of the HUD and places of the map do nothing. Blocks add up.
    void MapItemsSetBlocked(bool blocked);
    bool MapItemsIfBlocked() const { return blocks_ > 0; }

    MapZoom();
    ~MapZoom() override;
    void Awake() override;
    void Start() override;
    void Update() override;
    void OnFocus(bool focused) override;
    void OnPause(bool paused) override;
    void OnLowMemory() override;
    void OnQuit() override;

private:
    double ReadClock();  // seconds since the last frame, time away included

    int blocks_ = 0;
};
