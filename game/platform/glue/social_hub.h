// The player's social hub: hears from the game what the player has and where the progress lies, and tells of
// changes.
#pragma once

#include "game/platform/bindings/hub.h"

class ZevroStack;

class SocialHub : public qorn::ILobbexDelegate {
public:
    explicit SocialHub(ZevroStack& stack);

    qorn::NativeLobbex mLobbex;
    bool mNeedRecreateLobbex = false;  // it asked to be replaced

    bool Open(std::string_view tab);  // false: nobody can be reached

    void ReportIngameProgress();     // for the cloud: where the file lies, and how far the player is
    void DetectIfCheatBtnEnabled();  // testers have the developers' buttons

    void OnPlayerLogin() override;
    void OnPlayerChanging() override;
    void OnShowPopup(std::string_view popupName) override;
    void OnPopupClosed(std::string_view popupName) override;
    void OnLanguageChanged(std::string_view locale) override;
    void OnNeedRecreateLobbex() override { mNeedRecreateLobbex = true; }
};

void SayNobodyAnswers();  // to the player, instead of a screen that can't come
