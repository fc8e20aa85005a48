#include "game/map/task_icon.h"

#include <array>

#include "engine/base/time.h"
#include "engine/draw/particle.h"
#include "game/data/device.h"
#include "game/data/tasks.h"
#include "game/flow/media/assets.h"
#include "game/map/map_zoom.h"
#include "game/map/registry.h"
#include "game/map/task_panel.h"
#include "game/map/tasks.h"
#include "game/ui/rect_widgets.h"
#include "game/ui/swipe.h"

using namespace GameCoreData;

namespace {

constexpr float kPictureScale = 0.55f;
constexpr int kStoryBadge = 30, kFirstFaction = 16;  // items whose pictures say whose errand it is

class HudTaskStar : public Component {
public:
    void Update() override;

private:
    Object Particles() const;

    float next_ = 0;  // seconds until the next pair of sparks
    float lap_ = 0;   // 0 to 1
};

const auto described = Describe<HUDTaskIcon>("HUDTaskIcon");
const auto star = Describe<HudTaskStar>("HudTaskStar");

// ---- The sparks run along an octagon.

constexpr float kFar = 32, kNear = 0.65f * kFar;
constexpr std::array<Vec2, 9> kCorners = {{{-kNear, kFar},
                                           {kNear, kFar},
                                           {kFar, kNear},
                                           {kFar, -kNear},
                                           {kNear, -kFar},
                                           {-kNear, -kFar},
                                           {-kFar, -kNear},
                                           {-kFar, kNear},
                                           {-kNear, kFar}}};
constexpr float kLaps = 0.15f, kBetweenSparks = 0.02f, kSparkSize = 15;

Vec2 OnContour(float share) {
    static const float whole = [] {
        float length = 0;
        for (size_t i = 1; i < kCorners.size(); i++) length += (kCorners[i] - kCorners[i - 1]).Length();
        return length;
    }();
    float way = share * whole;
    for (size_t i = 1; i < kCorners.size(); i++) {
        const Vec2 side = kCorners[i] - kCorners[i - 1];
        if (way <= side.Length()) return kCorners[i - 1] + side * (way / side.Length());
        way -= side.Length();
    }
    return kCorners.back();
}

Object HudTaskStar::Particles() const {
    const auto quality = static_cast<int>(PerformanceDisableTypeGet());
    const char* name = quality == 2 ? "particle" : quality == 1 ? "particle_PMEDIUM" : "particle_PLOW";
    return object.Child("root/scenery").Child(name);
}

void HudTaskStar::Update() {
    const Ref<MapZoom> map = GetMapZoom();
    if (!object.Child("root/scenery").IsActive() || !map || map->registry.MapSubwndIsPaused()) return;
    const Ref<Particle> sparks = Particles().Get<Particle>();
    next_ = std::max(next_ - Time::Frame(), -3 * kBetweenSparks);
    for (; sparks && next_ <= 0; next_ += kBetweenSparks) {
        lap_ = std::fmod(lap_ + kLaps * kBetweenSparks, 1.0f);
        sparks->Emit(OnContour(lap_), kSparkSize);
        sparks->Emit(OnContour(std::fmod(lap_ + 0.5f, 1.0f)), kSparkSize);
    }
}

}  // namespace

void HUDTaskIcon::SetTaskID(int id) {
    task_id = id;
    const t_restaskitem* task = TaskGetByID(id);
    RectLib::BtnClickCallbackSet(object.Child("root/task"), [id](const PointerInfo&) {
        const Ref<MapZoom> map = GetMapZoom();
        if (map && !IsInSwiping()) map->tasks.BtnTask(id, false);
    });
    if (!task) return;
    ShowPicture();
    const Object badge = object.Child("root/faction_icon");
    const int shown = task->faction_id > 0 ? task->faction_id + kFirstFaction
                      : task->is_scenery   ? kStoryBadge
                                           : 0;
    RectLib::SetInvBigIcon(badge, shown);
    const float scale = task->faction_id > 0 ? 0.5f : 0.36f;
    badge.SetScale({scale, scale});
    object.Child("root/scenery").SetActive(task->is_scenery);
}

void HUDTaskIcon::ShowPicture() const {
    const t_restaskitem& task = *TaskGetByID(task_id);
    const Object holder = object.Child("root/icon");
    Object picture =
        BundleAssetManager::LoadGameObject(Text::Cat("TaskIcons/task_", task.icon_id), holder, "icon_prefab");
    if (!picture) {
        picture = BundleAssetManager::LoadGameObject("TaskIcons/task_def", holder, "icon_prefab");
        RectLib::SetInvBigIcon(picture.Child("icon"),
                               task.ItemFind.empty() ? task.icon_id : task.ItemFind.front().id);
    }
    picture.SetPosition({0, 0});
    picture.SetScale({kPictureScale, kPictureScale});
}

void HUDTaskIcon::Update() {
    const Ref<MapZoom> map = GetMapZoom();
    if (is_done_ || !map || map->task_panel.TaskAnimeListGetRemoveTaskID() != task_id) return;
    is_done_ = true;
    const bool succeeded = map->tasks.IsTaskAccomplishDelayed(task_id);
    const Object mark = object.Child("root/done");
    mark.Child("success").SetActive(succeeded);
    mark.Child("fail").SetActive(!succeeded);
    mark.SetActive(true);
    RectLib::SetAnimatorTrigger(object, "START");
}
