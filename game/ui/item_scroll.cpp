#include "game/ui/item_scroll.h"

#include <algorithm>

#include "engine/base/time.h"
#include "game/ui/asks.h"
#include "game/ui/rect_widgets.h"

namespace {
const auto described = Describe<ItemScroll>("ItemScroll")
                           .Field("VisibleCount", &ItemScroll::VisibleCount)
                           .Field("LeftX", &ItemScroll::LeftX)
                           .Field("dW", &ItemScroll::dW)
                           .Field("NoCounters", &ItemScroll::NoCounters)
                           .Operation("BtnLeft", &ItemScroll::BtnLeft)
                           .Operation("BtnRight", &ItemScroll::BtnRight)
                           .Operation("BtnDirectory", &ItemScroll::BtnDirectory);
}  // namespace

void ItemScroll::SetIcons(std::vector<GameCoreData::t_ho_inv_item> list) {
    lstRndReward = std::move(list);
    const auto cells = RectLib::GetSubObj(object, "icons").Children();
    for (size_t i = 0; i < std::min(cells.size(), lstRndReward.size()); i++) {
        RectLib::SetInvBigIcon(RectLib::GetSubObj(cells[i], "image"), lstRndReward[i].item_id);
        RectLib::SetVisible(RectLib::GetSubObj(cells[i], "back"), !NoCounters);
        RectLib::SetText(RectLib::GetSubObj(cells[i], "back/count"),
                         Text::Cat(std::max(lstRndReward[i].item_cnt, 1)));
    }
    Scroll(0);  // there may be fewer now
    UpdateWidgets();
}

void ItemScroll::Scroll(float places) {
    const float last = static_cast<float>(lstRndReward.size()) - static_cast<float>(VisibleCount);
    RewardRndX.SetGoal(std::clamp(RewardRndX.GetGoal() + places, 0.0f, std::max(last, 0.0f)));
}

void ItemScroll::Update() {
    if (RewardRndX.Update(Time::Frame())) UpdateWidgets();
}

void ItemScroll::UpdateWidgets() {
    const int count = static_cast<int>(lstRndReward.size());
    const float last = static_cast<float>(count - VisibleCount), goal = RewardRndX.GetGoal();
    RectLib::SetVisible(RectLib::GetSubObj(object, "arrow_L"), last > 0 && goal >= 0.5f);
    RectLib::SetVisible(RectLib::GetSubObj(object, "arrow_R"), last > 0 && goal <= last - 0.5f);

    float x = last > 0 ? LeftX - dW * RewardRndX.Get() : dW * static_cast<float>(1 - count) / 2;
    const auto cells = RectLib::GetSubObj(object, "icons").Children();
    for (size_t i = 0; i < cells.size(); i++) {
        RectLib::SetVisible(cells[i], i < lstRndReward.size());
        RectLib::SetLocalX(cells[i], std::exchange(x, x + dW));
    }
}

void ItemScroll::BtnDirectory(int pos) {
    const auto place = static_cast<size_t>(pos);
    if (IsInSwiping() || place >= lstRndReward.size()) return;
    const int item_id = lstRndReward[place].item_id;
    GameCoreData::t_invitem_rnd others =
        place < ITEM_RND_LIST.size() ? ITEM_RND_LIST[place] : GameCoreData::t_invitem_rnd();
    if (others.item.size() == 1 && others.item[0].id == item_id) others = {};
    Launcher::PrefabWndDirectory(item_id, false, {}, others);
}
