// The countdown beside the auctioneer on the map.
#include "engine/scene/component.h"
#include "game/data/tools/formatting.h"
#include "game/data/trade/day_offers.h"
#include "game/ui/rect_content.h"

namespace {

class MapAR1Indicator : public Component {
public:
    void Update() override {
        const auto left = static_cast<int64_t>(GameCoreData::AR1GetRemainTime());
        if (left < 1) return object.SetActive(false);
        if (std::exchange(shown_, left) != left)
            RectLib::SetText(object.Child("timer/text"), GameCoreData::GetRemainTimeText(left));
    }

private:
    int64_t shown_ = 0;  // seconds
};
const auto described = Describe<MapAR1Indicator>("MapAR1Indicator");

}  // namespace
