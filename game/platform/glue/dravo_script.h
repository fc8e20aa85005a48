// The platform's glue. It starts the platform library with the game, shows the library's screens, and tells
// it of pauses and of the end; every frame it hears what became of offers and purchases. On the object of
// GameFlow, for the whole run.
#pragma once

#include <memory>
#include <string>

#include "engine/scene/component.h"
#include "game/platform/bindings/updates.h"
#include "game/platform/glue/deals_panel.h"
#include "game/platform/glue/offer_events.h"
#include "game/platform/glue/purchases.h"
#include "game/platform/glue/social_hub.h"
#include "game/platform/glue/zevro_stack.h"

class DravoScript : public Component {
public:
    bool is_inited = false;  // the start may go on
    const std::string& DynXmlShortFileNameGet() const { return DynXmlShortFileName; }
    SocialHub& Hub() { return *hub_; }

    // The library's large screens. The music of the map is still for them.
    bool IsLobbexMaximized() const;
    bool IsMoreGamesMaximized() const;
    bool OpenMoreGames();  // false: there are none
    static void MusicMute();
    static void MusicUnMute();

    void Start() override;
    void Update() override;
    void OnPause(bool paused) override;
    void OnDestroy() override;

private:
    void StartUpdates();
    void CreateHub();
    void CreateDeals();
    void StackScreens();
    void FollowBigScreens();
    void FollowOrientation();

    std::string DynXmlShortFileName;  // tables that were delivered after the release; empty: none
    bool set_orientation_ = false;    // the screen was wide when the deals were made

    ZevroStack screens_;
    OfferEvents offers_;
    Purchases purchases_;
    std::unique_ptr<zevro::NativeUpdateService> updates_;
    std::unique_ptr<zevro::NativeMoreGamesUI> more_games_;
    std::unique_ptr<SocialHub> hub_;
    std::unique_ptr<DealsPanel> deals_;  // while they are switched on
};

inline Ref<DravoScript> GameDravoScript;  // empty until its hub is there
