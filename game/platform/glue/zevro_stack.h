// The screens of the platform library, over the game: they are drawn from here, hear of the player's fingers
// and keys before the game does, and ask here what they need to know of the device.
#pragma once

#include <functional>
#include <vector>

#include "engine/app/overlay.h"
#include "game/platform/bindings/hub.h"

class ZevroStack : public OverlayScreen, public zevro::IGraphicsDevice, public qorn::ISystemDevice {
public:
    ZevroStack() { Overlay::Add(*this); }
    ~ZevroStack() override { Overlay::Remove(*this); }

    std::vector<zevro::NativeMoreGamesUI*> screens;  // the front-most last

    // Told every frame.
    bool IsBigWndOpen = false;        // one of them, an offer or a popup covers the game
    float DealsUIRenderingAlpha = 1;  // of the HUD behind the deals

    bool Take(const Input::Event& event) override;
    void Draw(Painter& painter) override;

    zevro::TRect GetViewport() override;
    zevro::TRect GetSafeArea() override;
    float GetScaleFactor() override;
    Picture CreateImage(uint32_t width, uint32_t height, const void* data, Format format) override;
    void DestroyImage(Picture image) override { image.Release(); }
    void DrawImage(Picture image, Vec2 scale, Vec2 place, const zevro::TRect& src,
                   const Color& colorTint) override;

    bool GetKeyboardState() override { return Input::IsKeyboardOpen(); }
    void SetKeyboardState(bool state) override { Input::OpenKeyboard(state); }

private:
    using Ask = std::function<bool(zevro::NativeMoreGamesUI& screen)>;
    bool Offer(const Ask& ask) const;  // from the front to the first one that takes it
    bool CanScreenBeClicked() const;

    Painter* painter_ = nullptr;  // while they draw
};
