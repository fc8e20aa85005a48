// What a weaker device shows more simply, or not at all. Authors put these on the object that they mean.
#include <algorithm>
#include <cmath>

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/draw/image.h"
#include "engine/scene/component.h"
#include "game/data/device.h"
#include "game/data/settings.h"
#include "game/flow/media/assets.h"
#include "game/ui/rect_content.h"

using GameCoreData::PerformanceType;

namespace {

// It is there on devices of this strength alone.
class PerformanceDisable : public Component {
public:
    PerformanceType type = PerformanceType::ANY;

    void Awake() override { object.SetActive(GameCoreData::PerformanceDisableTypeGet() == type); }
};

// Its content is a template of the windows' folder, one for each strength.
class PerformanceLoadPrefab : public Component {
public:
    std::string prefab_name_low, prefab_name_medium, prefab_name_high;

    void Awake() override {
        const PerformanceType type = GameCoreData::PerformanceTypeGet();
        const std::string& name = type == PerformanceType::LOW      ? prefab_name_low
                                  : type == PerformanceType::MEDIUM ? prefab_name_medium
                                                                    : prefab_name_high;
        if (!name.empty()) BundleAssetManager::LoadGameObject("WndPrefabs/" + name, object, name);
    }
};

// The picture has no look of its own on devices up to this strength.
class PerformanceShaderDisable : public Component {
public:
    PerformanceType DisableIfEqualOrLower = PerformanceType::MEDIUM;

    void Awake() override {
        const Ref<Image> image = object.Get<Image>();
        if (image && GameCoreData::PerformanceTypeGet() <= DisableIfEqualOrLower) image->look = Look::Plain;
    }
};

// On a label: frames a second, for developers.
class FPSDisplay : public Component {
public:
    void Update() override {
        if (std::exchange(was_shown_, GameCoreData::ShowFPS) && !GameCoreData::ShowFPS)
            RectLib::SetText(object, "");
        if (!GameCoreData::ShowFPS) return;
        const double now = Time::Real(), frame = now - std::exchange(last_, now);
        frame_ += (frame - frame_) * 0.1;
        RectLib::SetText(object, Text::Cat(std::lround(1 / std::max(frame_, 1e-4)), " fps"));
    }

private:
    bool was_shown_ = false;
    double last_ = Time::Real(), frame_ = 0;  // seconds
};

const std::initializer_list<std::pair<const char*, PerformanceType>> kTypes = {
    {"LOW", PerformanceType::LOW}, {"MEDIUM", PerformanceType::MEDIUM}, {"HIGH", PerformanceType::HIGH}};

const auto disable =
    Describe<PerformanceDisable>("PerformanceDisable").Field("type", &PerformanceDisable::type, kTypes);
const auto load = Describe<PerformanceLoadPrefab>("PerformanceLoadPrefab")
                      .Field("prefab_name_low", &PerformanceLoadPrefab::prefab_name_low)
                      .Field("prefab_name_medium", &PerformanceLoadPrefab::prefab_name_medium)
                      .Field("prefab_name_high", &PerformanceLoadPrefab::prefab_name_high);
const auto shader =
    Describe<PerformanceShaderDisable>("PerformanceShaderDisable")
        .Field("DisableIfEqualOrLower", &PerformanceShaderDisable::DisableIfEqualOrLower, kTypes);
const auto fps = Describe<FPSDisplay>("FPSDisplay");

}  // namespace
