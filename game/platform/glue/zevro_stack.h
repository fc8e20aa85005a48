// Shows the platform library's screens over the game. It draws them, gives them input before the game gets
// it, and answers their questions about the device.
#pragma once

#include <functional>
#include <vector>

#include "engine/app/overlay.h"
#include "game/platform/bindings/hub.h"

class ZevroStack : public OverlayScreen, public zevro::IGraphicsDevice, public qorn::ISystemDevice {
public:
    ZevroStack() { Overlay::Add(*this); }
    ~ZevroStack() override { Overlay::Remove(*this); }

    std::vector<zevro::NativeMoreGamesUI*> screens;  // from back to front

    // Set every frame.
    bool IsBigWndOpen = false;        // a screen, an offer or a popup covers the game
    float DealsUIRenderingAlpha = 1;  // the alpha of the HUD, which the deals follow

    bool Take(const Input::Event& event) override;
    void Draw(Painter& painter) override;

    zevro::TRect GetViewport() override;
    zevro::TRect GetSafeArea() override;
    float GetScaleFactor() override;
    Picture CreateImage(uint32_t width, uint32_t height, const void* data, Format format) override;
    void DestroyImage(Picture image) override { image.Release(); }
    // What the library draws in this call is returned instead: the whole picture, which stays the library's.
    Picture Catch(const std::function<void()>& draw);
    void DrawImage(Picture image, Vec2 scale, Vec2 place, const zevro::TRect& src,
                   const Color& colorTint) override;

    bool GetKeyboardState() override { return Input::IsKeyboardOpen(); }
    void SetKeyboardState(bool state) override { Input::OpenKeyboard(state); }

private:
    using Ask = std::function<bool(zevro::NativeMoreGamesUI& screen)>;
    bool Offer(const Ask& ask) const;  // asks each screen from the front until one takes the input
    bool CanScreenBeClicked() const;

    int finger_ = 0;              // the newest one that went down on a screen; the library knows only one
    Painter* painter_ = nullptr;  // only set while the screens are drawn
    Picture* caught_ = nullptr;   // only set while one is caught
};
