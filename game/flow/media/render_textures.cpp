#include "game/flow/media/render_textures.h"

#include "engine/draw/image.h"
#include "game/data/player/device.h"
#include "game/data/services.h"

namespace {

const std::initializer_list<std::pair<const char*, RT_Kind>> kKinds = {
    {"HorseWithCarriage", RT_Kind::HorseWithCarriage},
    {"Crows", RT_Kind::Crows},
    {"Dragon", RT_Kind::Dragon},
    {"SmallMonster1", static_cast<RT_Kind>(3)},
    {"SmallMonster2", static_cast<RT_Kind>(4)},
    {"SmallMonster3", static_cast<RT_Kind>(5)},
    {"SmallMonster4", static_cast<RT_Kind>(6)},
    {"SmallMonster5", static_cast<RT_Kind>(7)},
    {"SmallMonster6", static_cast<RT_Kind>(8)},
    {"SmallMonster7", static_cast<RT_Kind>(9)},
    {"SmallMonster8", static_cast<RT_Kind>(10)},
    {"SmallMonster9", static_cast<RT_Kind>(11)},
    {"SmallMonster10", static_cast<RT_Kind>(12)},
    {"Custom256x256", RT_Kind::Custom256x256},
    {"Custom128x128", RT_Kind::Custom128x128}};

const auto camera =
    Describe<RenderTextureCamera>("RenderTextureCamera").Field("kind", &RenderTextureCamera::kind, kKinds);
const auto image = Describe<RenderTextureRawImage>("RenderTextureRawImage")
                       .Field("kind", &RenderTextureRawImage::kind, kKinds)
                       .Field("RaycastTarget", &RenderTextureRawImage::RaycastTarget);

int SideOf(RT_Kind kind) {
    if (kind == RT_Kind::Custom256x256) return 256;
    if (kind == RT_Kind::Custom128x128) return 128;
    return GameCoreData::PerformanceTypeGet() == GameCoreData::PerformanceType::LOW ? 384 : 1024;
}

}  // namespace

Ref<RenderTextureManager> GameCoreData::GetRenderTextureManager() {
    static Ref<RenderTextureManager> manager;
    if (!manager) manager = Object::Create("RenderTextureManager").Add<RenderTextureManager>();
    return manager;
}

RenderTarget& RenderTextureManager::Create(RT_Kind kind) {
    RenderTextureRecord& record = records_[kind];
    if (record.ref_cnt++ == 0) record.rt = std::make_unique<RenderTarget>(SideOf(kind), SideOf(kind));
    return *record.rt;
}

void RenderTextureManager::Remove(RT_Kind kind) {
    const auto record = records_.find(kind);
    if (record == records_.end() || --record->second.ref_cnt > 0) return;
    GameCoreData::DbgLog("RELEASING RENDER TEXTURE!");
    records_.erase(record);
}

Picture RenderTextureManager::Get(RT_Kind kind) const {
    const auto record = records_.find(kind);
    return record == records_.end() ? Picture() : record->second.rt->AsPicture();
}

void RenderTextureCamera::Awake() {
    manager_ = GameCoreData::GetRenderTextureManager();
    target_ = &manager_->Create(kind);
}
void RenderTextureCamera::Update() {
    if (manager_) target_->Draw(object);
}
void RenderTextureCamera::OnDestroy() {
    if (manager_) manager_->Remove(kind);
}

void RenderTextureRawImage::Awake() {
    object.Add<Image>();
    object.SetSolid(RaycastTarget);
}
void RenderTextureRawImage::Update() {
    const Ref<Image> image = object.Get<Image>();
    if (image && !image->picture) image->picture = GameCoreData::GetRenderTextureManager()->Get(kind);
}
