#include "game/map/icon_column.h"

#include "engine/base/time.h"
#include "game/data/device.h"
#include "game/ui/swipe.h"

namespace {
constexpr float kPixelsAnIcon = 100;  // of a swipe
constexpr float kFade = 0.7f;         // of a row, beyond the ends
}  // namespace

void IconColumn::Measure(bool is_wide, float height, size_t count) {
    scale_ = is_wide ? 1 : GameCoreData::IsMobileSquare() ? 1.65f : 2.6f;
    margin_ = is_wide ? 80 : 180;
    visible_ = static_cast<size_t>(std::max(2.0f, (height - 2 * margin_) / Pitch()));
    count_ = count;
    if (!Scrolls()) place_.SetGoal(0);
}

float IconColumn::Last() const { return count_ > visible_ ? static_cast<float>(count_ - visible_) : 0; }

float IconColumn::AlphaOf(float row) const {
    const float beyond = std::max(-row, row - static_cast<float>(visible_ - 1));
    return std::clamp(1 - beyond / kFade, 0.0f, 1.0f);
}

void IconColumn::ShowArrows(Object up, Object down) const {
    up.SetActive(Scrolls() && place_.GetGoal() > 0);
    down.SetActive(Scrolls() && place_.GetGoal() < Last());
}

bool IconColumn::Step() {
    if (std::exchange(is_swiped_, is_swiped_ && IsInSwiping()) && !is_swiped_) GoTo(place_.GetGoal());
    return place_.Update(Time::Frame());
}

void IconColumn::Swipe(float pixels) {
    is_swiped_ = true;
    const float beyond = Scrolls() ? 0.5f : 0;
    place_.SetGoal(std::clamp(place_.GetGoal() + pixels / kPixelsAnIcon, -beyond, Last() + beyond));
}

void IconColumn::GoTo(float icon) { place_.SetGoal(std::clamp(std::round(icon), 0.0f, Last())); }

void IconColumn::Show(size_t icon) {
    const float row = static_cast<float>(icon) - std::round(place_.GetGoal());
    if (row < 0 || row >= static_cast<float>(visible_)) {
        place_.SetInitValue(std::min(static_cast<float>(icon), Last()));
    }
}
