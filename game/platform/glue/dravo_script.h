// The platform's glue. It starts the platform library, shows its screens, and tells it when the game pauses
// or ends. Every frame it handles the events of offers and purchases. It is on the object of GameFlow and
// lives as long as the program.
#pragma once

#include <memory>
#include <string>

#include "engine/scene/component.h"
#include "game/platform/bindings/updates.h"
#include "game/platform/glue/deals_panel.h"
#include "game/platform/glue/dravo_game_data.h"
#include "game/platform/glue/offer_events.h"
#include "game/platform/glue/purchases.h"
#include "game/platform/glue/social_hub.h"
#include "game/platform/glue/zevro_stack.h"

class DravoScript : public Component {
public:
    bool is_inited = false;  // the start can continue
    const std::string& DynXmlShortFileNameGet() const { return DynXmlShortFileName; }
    SocialHub& Hub() { return *hub_; }
    DravoGameData mGameData;  // empty: this game keeps everything in its progress

    // The library's large screens. The map's music is muted while one is open.
    bool IsLobbexMaximized() const;
    bool IsMoreGamesMaximized() const;
    bool OpenMoreGames();  // false: the library has none
    Picture DrawAvatar();  // the player's face; empty: the hub draws none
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

    std::string DynXmlShortFileName;  // tables delivered after the release; empty: none
    bool deals_lie_wide_ = false;     // as the screen was when they were created

    ZevroStack screens_;
    OfferEvents offers_;
    Purchases purchases_;
    std::unique_ptr<zevro::NativeUpdateService> updates_;
    std::unique_ptr<zevro::NativeMoreGamesUI> more_games_;
    std::unique_ptr<SocialHub> hub_;
    std::unique_ptr<DealsPanel> deals_;  // only while deals are switched on
};

inline Ref<DravoScript> GameDravoScript;  // empty until the social hub has been created
