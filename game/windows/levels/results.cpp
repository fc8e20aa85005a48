// The end of a won level: what it brought, and, when the player knows the place better now, what else he may
// find there.
#include <algorithm>
#include <cmath>

#include "engine/base/time.h"
#include "engine/input/input.h"
#include "game/data/formatting.h"
#include "game/data/locations.h"
#include "game/data/passes.h"
#include "game/data/tasks.h"
#include "game/data/triggers.h"
#include "game/flow/media/sounds.h"
#include "game/map/launcher.h"
#include "game/map/level.h"
#include "game/map/tutorial.h"
#include "game/ui/rect_widgets.h"
#include "game/ui/swipe.h"
#include "game/windows/window.h"

using namespace GameCoreData;

namespace {

constexpr size_t kSlots = 22, kVisible = 5;
constexpr float kStep = 190, kEdge = 380;
constexpr int kBadge = 215, kBadgeShown = 1060;  // an item, and the trigger that remembers its lesson
constexpr float kBeforeLesson = 2.5f;            // seconds

class WndHOSuccess : public Window, public SwipedLeftRight {
public:
    WndHOSuccess() { IconLeft.SetParams(100); }

    void WndOpen(std::vector<t_ho_inv_item> won, int location_id) {
        won_ = std::move(won);
        place_ = location_id;
        of_place_ = place_ > 0 && place_ < 9000;
        for (const FormObject* part : {&rank_frame_, &rank_, &progress_frame_, &progress_, &pass_, &desc_}) {
            part->SetActive(of_place_);
        }
        desc2_.SetActive(!of_place_);
        const auto badge = std::ranges::find(won_, kBadge, &t_ho_inv_item::item_id);
        const bool lesson = !TriggerGet(kBadgeShown) && badge != won_.end();
        if (lesson) std::rotate(won_.begin(), badge, badge + 1);
        until_lesson_ = lesson ? kBeforeLesson : 0;
        IconLeft.SetInitValue(0);
        since_ = Time::Game() + 0.5;
        for (const FormObject* block : {&top_, &items_}) {
            block->Set(RectLib::SetAnimatorBool, "OCHANGED", false);
            block->Set(RectLib::SetAnimatorBool, "BTNCLOSE", false);
        }
        Open();
    }
    void BtnClose() override {
        if (!IsOpen() || until_lesson_ > 0) return;
        Window::BtnClose();
        Levels::Tell(&Level::BtnWinOK);
    }
    void BtnLeft() { Scroll(-1); }
    void BtnRight() { Scroll(1); }
    void OnSwipeLeft(float way) override { Scroll(way / 100); }
    void OnSwipeRight(float way) override { Scroll(-way / 100); }

private:
    std::string RegistryName() const override { return "Windows::HO_SUCCESS"; }
    void OnShown() override {
        for (const FormObject* block : {&top_, &items_}) block->Set(RectLib::AnimatorSetTrigger, "START");
        if (const Ref<AudioGameSource> sound = object.Get<AudioGameSource>()) sound->Play(0);
    }
    void Scroll(float steps) {
        if (until_lesson_ > 0) return;
        const float most = std::max(static_cast<float>(won_.size()) - kVisible, 0.0f);
        IconLeft.SetGoal(std::clamp(IconLeft.GetGoal() + steps, 0.0f, most));
    }

    void UpdateWidgets() override {
        const size_t n = std::min(won_.size(), kSlots);
        for (const Object& row : items_.All()) {
            for (size_t i = 0; i < kSlots; i++) {
                const Object slot = row.Child(Text::Cat("item", i + 1));
                RectLib::SetVisible(slot, i < n);
                if (i >= n) continue;
                const t_ho_inv_item& item = won_[i];
                RectLib::SetInvBigIcon(slot, item.item_id);
                RectLib::SetText(slot.Child("counter"), item.item_cnt >= 2 ? Text::Cat(item.item_cnt) : "");
                RectLib::BtnClickCallbackSet(slot, [id = item.item_id](auto&) {
                    if (!IsInSwiping()) Launcher::PrefabWndDirectory(id);
                });
            }
        }
        const int pass = of_place_ ? HOPassGet(place_) : 0;
        for (int k = 1; k <= 8; k++) {
            for (const Object& rank : rank_.All()) {
                RectLib::SetVisible(rank.Child(Text::Cat("text_LevelType", k)), k == pass);
            }
        }
        for (const Object& seal : pass_.All()) RectLib::SetText(seal.Child("text"), GetRomaNumber(pass));
        Lay();
    }

    void Lay() {
        const auto n = static_cast<float>(won_.size());
        const bool scrolls = won_.size() > kVisible;
        for (const Object& row : items_.All()) {
            for (size_t i = 0; i < std::min(won_.size(), kSlots); i++) {
                const auto k = static_cast<float>(i);
                const float x = scrolls ? kStep * (k - IconLeft.Get()) - kEdge : kStep * (k - (n - 1) / 2);
                const Object slot = row.Child(Text::Cat("item", i + 1));
                RectLib::SetLocalX(slot, x);
                slot.SetAlpha(scrolls ? 1 - std::clamp((std::abs(x) - kEdge) / 95, 0.0f, 1.0f) : 1);
            }
        }
        prev_.SetActive(scrolls && IconLeft.GetGoal() > 0.1f);
        next_.SetActive(scrolls && IconLeft.GetGoal() + kVisible < n - 0.1f);
    }

    void EachFrame() override {
        IconLeft.Update(Time::Frame());
        if (Input::Fingers().empty()) IconLeft.SetGoal(std::floor(IconLeft.GetGoal() + 0.5f));
        Lay();
        if (of_place_) {
            const float grown = std::clamp(static_cast<float>(Time::Game() - since_) / 1.3f, 0.0f, 1.0f);
            // A won play may have begun the next pass: then the bar starts at nothing.
            const float share = std::max((grown + static_cast<float>(HOSubPassGet(place_)) - 1) /
                                             static_cast<float>(std::max(HOSubPassMaxGet(place_), 1)),
                                         0.0f);
            for (const Object& bar : progress_.All()) {
                RectLib::SetWidth(bar.Child("mask/bar"), share * 300);
                RectLib::SetText(bar.Child("text"),
                                 Text::Cat(static_cast<int>(share * 100), GetPercentString()));
            }
        }
        if (until_lesson_ <= 0 || (until_lesson_ -= Time::Frame()) > 0) return;
        until_lesson_ = 0;
        TriggerSet(kBadgeShown);
        if (const Ref<WndTutorial> pointer = GetWndTutorial()) {
            pointer->WndOpen({.h_zone_wname = "HO_SUCCESS/H/root/BOTTOM/items_swipe_zone/items/item1",
                              .v_zone_wname = "HO_SUCCESS/V/root/BOTTOM/items_swipe_zone/items/item1",
                              .h_rotate = 90,
                              .v_rotate = 90,
                              .h_distance = 300,
                              .v_distance = 300,
                              .wnd_text = "tutorial_badge_first_time",
                              .button_present = true});
        }
    }

    const FormObject top_{*this, "root/TOP"}, items_{*this, "root/BOTTOM/items_swipe_zone/items"},
        prev_{*this, "root/BOTTOM/arrow_prev"}, next_{*this, "root/BOTTOM/arrow_next"},
        rank_frame_{*this, "root/TOP/LevelType_frame"}, rank_{*this, "root/TOP/LevelType_back"},
        progress_frame_{*this, "root/TOP/progress_frame"}, progress_{*this, "root/TOP/progress"},
        pass_{*this, "root/TOP/LevelRank"}, desc_{*this, "root/TOP/desc"}, desc2_{*this, "root/TOP/desc2"};
    std::vector<t_ho_inv_item> won_;
    int place_ = 0;
    bool of_place_ = false;
    t_spring IconLeft;
    double since_ = 0;
    float until_lesson_ = 0;
};

class WndHOLevelUp : public Window {
public:
    void WndOpen(int location_id, int pass) {
        finds_.clear();
        const t_reshoitem* place = HOItemFetch(location_id);
        const t_reshopassitem* row = place ? place->GetPass(pass) : nullptr;
        if (row) {
            for (const auto& drop : row->fallitem) {
                if (drop->ho_level_up == pass && std::ranges::find(finds_, drop->ID) == finds_.end())
                    finds_.push_back(drop->ID);
            }
        }
        finds_.resize(std::min<size_t>(finds_.size(), 7));
        pass_ = pass;
        if (const Ref<AudioGameSource> sound = object.Get<AudioGameSource>()) sound->Play();
        Open();
    }

private:
    std::string RegistryName() const override { return {}; }
    void OnClosed() override { Levels::Tell(&Level::BtnLevelUpOK); }

    void UpdateWidgets() override {
        level_.Set(RectLib::SetText, GetRomaNumber(pass_));
        find_.SetActive(!finds_.empty());
        for (const bool upright : {false, true}) {
            const Object widgets = widgets_.In(upright);
            for (int k = 1; k <= 8; k++) {
                RectLib::SetVisible(widgets.Child(Text::Cat("rank_name_text", k)), k == pass_);
            }
            const size_t n = finds_.size(), in_row = upright ? 4 : 7;
            for (size_t i = 0; i < 7; i++) {
                const Object slot = widgets.Child(Text::Cat("items/item", i + 1));
                RectLib::SetVisible(slot, i < n);
                if (i >= n) continue;
                const size_t row = i / in_row, members = std::min(n - row * in_row, in_row);
                const float middle = (static_cast<float>(members) - 1) / 2;
                RectLib::SetLocalX(
                    slot, (upright ? 400.0f : 270.0f) * (static_cast<float>(i - row * in_row) - middle));
                RectLib::SetInvBigIcon(slot.Child("icon"), finds_[i]);
                RectLib::BtnClickCallbackSet(slot,
                                             [id = finds_[i]](auto&) { Launcher::PrefabWndDirectory(id); });
            }
        }
        const bool tall = finds_.size() >= 5;
        const Object upright = widgets_.In(true);
        RectLib::SetLocalY(upright.Child("frame/down"), tall ? -1205 : -916);
        RectLib::SetHeight(upright.Child("back"), tall ? 1720 : 1520);
        for (const char* rail : {"frame/up/RC", "frame/up/LC"}) {
            RectLib::SetHeight(upright.Child(rail), tall ? 2330 : 2100);
        }
    }

    const FormObject widgets_{*this, "widgets"}, level_{*this, "widgets/title/level_back/text"},
        find_{*this, "widgets/youcanfind"};
    std::vector<int> finds_;  // new ones
    int pass_ = 0;
};

const auto success = DescribeWindow<WndHOSuccess>("WndHOSuccess")
                         .Operation("BtnLeft", &WndHOSuccess::BtnLeft)
                         .Operation("BtnRight", &WndHOSuccess::BtnRight);
const auto level_up = DescribeWindow<WndHOLevelUp>("WndHOLevelUp");

}  // namespace

void Launcher::PrefabWndHOSuccess(const std::vector<t_ho_inv_item>& won, int location_id) {
    if (const auto window = PrefabWindow<WndHOSuccess>("HO_SUCCESS")) window->WndOpen(won, location_id);
}
void Launcher::PrefabWndHOLevelUp(int location_id, int pass, int, int) {
    if (const auto window = PrefabWindow<WndHOLevelUp>("HO_LEVELUP")) window->WndOpen(location_id, pass);
}
