#include "game/windows/bag/album_list.h"

#include <cmath>

#include "engine/base/lookup.h"
#include "engine/base/screen.h"
#include "engine/base/text.h"
#include "engine/template/templates.h"
#include "game/ui/rect_content.h"
#include "game/ui/rect_widgets.h"
#include "game/ui/screen_layout.h"
#include "game/ui/scrollbar.h"
#include "game/windows/bag/tabs.h"

namespace {
bool IsTallPhone() { return Screen::IsPortrait() && Screen::IsPhone(); }
}  // namespace

void AlbumList::Build(Object window) {
    const char* form = !Screen::IsPortrait() ? "H" : Screen::IsPhone() ? "V/iPHONE" : "V/iPAD";
    const Object center = window.Child(form).Child("CENTER");
    if (center != center_) {
        Clear();
        center_ = center;
        list_ = Part("frame_up/WndCollectionItems");
        items_ = list_.Child("Items");
    }
    Fit();
}

void AlbumList::Fit() {
    using namespace ScreenLayout;
    const int upright = Screen::IsPortrait();
    const bool phone = Screen::IsPhone();
    const float half = GetWOD(upright).HudY, bottom = hud_shift_bottom[upright];
    const float top = hud_shift_top[upright] + (upright ? (phone ? 370.0f : 140.0f) : phone ? 40.0f : 80.0f);
    const float height = 2 * half - top - bottom;
    const float least = !phone ? 0 : !upright ? 200 : half < 2048 ? 100 : 0;
    const float left = std::max(hud_shift_left[upright], least),
                right = std::max(hud_shift_right[upright], least);
    const float width = (!upright ? 1720.0f : phone ? 1860.0f : 1820.0f) - left - right;

    for (const char* piece : {"frame_up", "background_up", "sidepanel_up"}) Part(piece).SetY(half - top);
    for (const char* piece : {"frame_down", "background_down", "down_chkbox"}) {
        Part(piece).SetY(bottom - half);
    }
    const auto stretch = [&](const char* piece, const char* from, const char* to) {
        const float high = height + Part(from).Position().y - Part(to).Position().y;
        Part(piece).SetHeight(high / Part(piece).Scale().y);
    };
    stretch("background_up/v_back_C", "background_up/v_back_C", "background_down/mark");
    stretch("frame_up/scroll_zone", "frame_up/scroll_zone", "frame_down/scroll_zone_end");
    stretch("frame_up/WndCollectionItems", "frame_up/inner_zone_up", "frame_down/inner_zone_down");
    for (const char* piece :
         {"frame_down/WISH_PANEL", "down_chkbox", "frame_down/top_back", "frame_up/WndCollectionItems",
          "frame_up/h_frame_angle_UL", "frame_down/h_frame_angle_DL"}) {
        RectLib::SetOffsetX(Part(piece), left, true);
    }
    for (const char* piece : {"frame_up/button_close", "frame_up/scroll_zone", "frame_up/h_frame_angle_UR",
                              "frame_down/h_frame_angle_DR"}) {
        RectLib::SetOffsetX(Part(piece), -right, true);
    }
    if (!upright) {
        RectLib::SetOffsetX(Part("background_up/v_back_C"), left, true);
        FitTabs(Part("sidepanel_up/scale"), phone ? 0.8f : 1, height);
    }
    for (const char* piece : {"background_up/v_back_C", "frame_down/top_back", "down_chkbox/back"}) {
        Part(piece).SetWidth(width);
    }
    const float all = upright ? 2589 : 6050;
    list_.SetWidth(all - (left + right) / list_.Scale().x);
    scale_ = list_.Size().x / all * (upright && !phone ? 1.08f : 1);
    pitch_ = scale_ * (!upright ? 2100 : phone ? 10280 : 2110);
    seen_ = (list_.Size().y - 20) / (pitch_ * items_.Scale().y);
}

void AlbumList::Clear() {
    for (const auto& [n, row] : rows_) row.Destroy();
    rows_.clear();
}

void AlbumList::Limit() { scroll_.SetContent(static_cast<float>(count_), seen_); }

void AlbumList::Show(int count) {
    Clear();
    count_ = count;
    Step();
}

void AlbumList::JumpTo(int n) {
    Limit();
    scroll_.JumpTo(static_cast<float>(n));
}

Object AlbumList::Row(int n) const {
    const Object* row = Lookup(rows_, n);
    return row ? *row : Object();
}

void AlbumList::Step() {
    if (!items_) return;
    Limit();
    scroll_.Step(list_, pitch_ * items_.ToCanvas().d);
    const int first = std::max(static_cast<int>(std::floor(scroll_.Get())), 0);
    const int behind = std::min(static_cast<int>(std::floor(scroll_.Get() + seen_)) + 1, count_);
    std::erase_if(rows_, [&](const auto& one) {
        const bool gone = one.first < first || one.first >= behind;
        if (gone) one.second.Destroy();
        return gone;
    });
    const std::string_view form = !Screen::IsPortrait() ? "_H" : Screen::IsPhone() ? "_ViPHONE" : "_ViPAD";
    const float x = !Screen::IsPortrait() ? 0 : IsTallPhone() ? 149 + 426 * scale_ : -25;
    const float above = IsTallPhone() ? -1050 * scale_ : 0;
    for (int n = first; n < behind; n++) {
        Object& row = rows_[n];
        if (!row) {
            row = Templates::Build(Text::Cat("WndCollectionItem", form), items_, Text::Cat("Item", n));
            fill_(row, n);
            if (scroll_.IsMoving()) RowScroll::NeverWait(row);
        }
        row.SetScale(scale_);
        row.SetPosition({x, above - pitch_ * (static_cast<float>(n) - scroll_.Get())});
    }
    if (const auto bar = Part("frame_up/scroll_zone").Get<ImgScrollBar>()) {
        bar->object.SetActive(scroll_.End() > 0);
        bar->SetCallBack([this](float row) { scroll_.JumpTo(row); });
        bar->SetContentH(static_cast<float>(count_), seen_);
        bar->SetContentOff(scroll_.Get());
        bar->UpdateWidgets();
    }
}
