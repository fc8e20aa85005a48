// The player's picture in the HUD, as the social hub draws it. Until it draws one, the usual picture stays.
#include "engine/base/time.h"
#include "engine/scene/component.h"
#include "game/platform/glue/dravo_script.h"
#include "game/ui/rect_widgets.h"

namespace {

class DravoAvatar : public Component {
public:
    void Update() override {
        if ((until_next_ -= Time::Frame()) > 0 || !GameDravoScript) return;
        until_next_ = 1;
        if (const Picture face = GameDravoScript->DrawAvatar()) RectLib::SetIcon(object, face);
    }

private:
    float until_next_ = 0;  // seconds
};

const auto described = Describe<DravoAvatar>("DravoAvatar");

}  // namespace
