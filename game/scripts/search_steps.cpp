// Searches: their briefings, and which one runs. What happens in a room is the business of its "HOManager".
#include "game/data/asks.h"
#include "game/data/passes.h"
#include "game/data/task_kinds.h"
#include "game/data/tasks.h"
#include "game/map/hud.h"
#include "game/map/launcher.h"
#include "game/map/load_ho.h"
#include "game/map/map_zoom.h"
#include "game/scripts/steps.h"

namespace {

class SearchSteps : public SequenceSteps {
public:
    void LoadHO(std::string_view zone) {
        const Object place = GameCoreData::GetMapZoom()->object.Child(Text::Cat("CLICK/", zone));
        if (const Ref<::LoadHO> door = place.Get<::LoadHO>()) door->BtnLoadLo();
    }
    void LoadHO1() {  // straight into the room: nobody has seen the map yet
        GameCoreData::GetMapZoom()->hud.MapHudHide();
        Launcher::PrefabWndHOStart("HO1", true);
    }

    bool IsInHO() { return GameCoreData::HOLevelID() != 0; }
    bool IfOnMapBeforeFirstHO() { return !IsInHO() && IsFirstPlay(); }
    bool IfInHO010101() { return GameCoreData::HOLevelID() == 1 && IsFirstPlay() && IsStarted(); }
    bool IfInHO010103() {
        return GameCoreData::HOLevelID() == 1 && GameCoreData::TaskIsActive(GameCoreData::TaskID::kPairs) &&
               IsStarted();
    }

private:
    static bool IsFirstPlay() {
        return GameCoreData::HOPassGet(1) == 1 && GameCoreData::HOSubPassGet(1) == 0;
    }
    bool IsStarted() const {
        Answer answer;
        return CallOperation("HOManager.HOIsStarted", object, &answer) && answer == Answer(true);
    }
};

const auto described = Describe<SearchSteps>("SearchSteps")
                           .Operation("LoadHO", &SearchSteps::LoadHO)
                           .Operation("LoadHO1", &SearchSteps::LoadHO1)
                           .Operation("IsInHO", &SearchSteps::IsInHO)
                           .Operation("IfOnMapBeforeFirstHO", &SearchSteps::IfOnMapBeforeFirstHO)
                           .Operation("IfInHO010101", &SearchSteps::IfInHO010101)
                           .Operation("IfInHO010103", &SearchSteps::IfInHO010103);

}  // namespace
