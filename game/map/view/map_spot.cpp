#include "game/map/view/map_spot.h"

#include "engine/base/text.h"
#include "game/data/places/passes.h"
#include "game/flow/media/assets.h"
#include "game/map/films/trailers.h"
#include "game/map/map_zoom.h"
#include "game/ui/rect_content.h"

namespace {

// The component on each spot. Hides it in the wrong half of the day and during films.
class HuntPlace : public Component {
public:
    enum class Mode { Any, Night, Morning, Day, Evening } DayMode = Mode::Any;

    void Awake() override { Update(); }
    void Update() override {
        const Ref<MapZoom> map = GameCoreData::GetMapZoom();
        if (!map) return;
        const bool night = GameCoreData::NightMode;
        object.Child("root").SetActive(DayMode == Mode::Night ? night : DayMode != Mode::Day || !night);
        object.SetAlpha(map->trailers.TrailerIsPlaying(true) ? 0 : 1);
    }
};
const auto described = Describe<HuntPlace>("HuntPlace")
                           .Field("DayMode", &HuntPlace::DayMode,
                                  {{"Any", HuntPlace::Mode::Any},
                                   {"Night", HuntPlace::Mode::Night},
                                   {"Morning", HuntPlace::Mode::Morning},
                                   {"Day", HuntPlace::Mode::Day},
                                   {"Evening", HuntPlace::Mode::Evening}});

}  // namespace

Object PlaceMapSpot(const std::string& template_name, Object place, std::function<void()> on_tap) {
    constexpr char kName[] = "trailer";
    place.Child(kName).DestroyNow();
    const Object spot = BundleAssetManager::LoadGameObject(Text::Cat("hunt/", template_name), place, kName);
    const auto tapped = [on_tap = std::move(on_tap)](const PointerInfo&) {
        const Ref<MapZoom> map = GameCoreData::GetMapZoom();
        if (map && !map->MapItemsIfBlocked()) on_tap();
    };
    for (const char* zone : {"root/button", "root/Quest_indicator"}) {
        RectLib::BtnClickCallbackSet(spot.Child(zone), tapped);
    }
    return spot;
}
