// Measures how long the player looks at a text and reports it to the platform.
#pragma once

#include <optional>

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "game/data/player/device.h"
#include "game/platform/bindings/reports.h"

class Reading {
public:
    void Begin() { since_ = Time::Real(); }
    void Forget() { since_.reset(); }
    void End(std::string_view name, std::string_view text) {  // reports nothing if it hasn't begun
        if (!since_) return;
        zevro::report_text_read(name, GameCoreData::GetSystemLanguage(),
                                static_cast<uint32_t>(Text::Characters(text).size()),
                                static_cast<uint32_t>((Time::Real() - *since_) * 1000));
        Forget();
    }

private:
    std::optional<double> since_;  // seconds of real time
};
