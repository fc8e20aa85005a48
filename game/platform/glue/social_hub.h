// Connects the game with the platform's social hub: reports the player's items and the progress file to it,
// and applies the changes that it sends.
#pragma once

#include "game/platform/bindings/hub.h"

class ZevroStack;

class SocialHub : public qorn::ILobbexDelegate {
public:
    explicit SocialHub(ZevroStack& stack);

    qorn::NativeLobbex mLobbex;
    bool mNeedRecreateLobbex = false;  // the hub asked to be created again

    bool Open(std::string_view tab);  // false: there is no connection

    void ReportIngameProgress();  // gives the hub the progress file for the cloud and the player's statistics
    void DetectIfCheatBtnEnabled();  // testers get the developers' buttons

    void OnPlayerLogin() override;
    void OnPlayerChanging() override;
    void OnShowPopup(std::string_view popupName) override;
    void OnPopupClosed(std::string_view popupName) override;
    void OnLanguageChanged(std::string_view locale) override;
    void OnNeedRecreateLobbex() override { mNeedRecreateLobbex = true; }
};

void SayNobodyAnswers();  // tells the player that there is no connection
