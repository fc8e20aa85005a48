#include "engine/app/overlay.h"

#include <algorithm>
#include <set>
#include <vector>

namespace Overlay {

namespace {

std::vector<OverlayScreen*> screens;           // the front-most last
std::set<int> fingers;                         // held on one of them
std::set<Key> keys;

// What belongs to a press that was taken stays with the one who took it.
bool IsHeld(const Input::Event& event) {
    using Kind = Input::Event::Kind;
    switch (event.kind) {
        case Kind::FingerMove: return fingers.count(event.finger) > 0;
        case Kind::FingerUp: return fingers.erase(event.finger) > 0;
        case Kind::KeyUp: return keys.erase(event.key) > 0;
        default: return false;
    }
}

}  // namespace

void Add(OverlayScreen& screen) { screens.push_back(&screen); }
void Remove(OverlayScreen& screen) { std::erase(screens, &screen); }

void Post(const Input::Event& event) {
    const bool held = IsHeld(event);
    const auto asked = screens;
    for (auto screen = asked.rbegin(); screen != asked.rend(); ++screen) {
        if (!(*screen)->Take(event)) continue;
        if (event.kind == Input::Event::Kind::FingerDown) fingers.insert(event.finger);
        if (event.kind == Input::Event::Kind::KeyDown) keys.insert(event.key);
        return;
    }
    if (!held) Input::Post(event);
}

Display::Painting Painting() {
    if (screens.empty()) return {};
    return [](Painter& painter) {
        const auto drawn = screens;
        for (OverlayScreen* screen : drawn) screen->Draw(painter);
    };
}

}  // namespace Overlay
