// Two copies of the game with the same saves would write over each other's progress. The later one waits, and
// starts once the folder is free.
#include "engine/base/time.h"
#include "engine/scene/component.h"
#include "engine/template/scenes.h"
#include "game/data/device.h"

namespace {

class AlreadyOpen : public Component {
public:
    void Update() override {
        if (Time::Real() < ask_at_) return;
        ask_at_ = Time::Real() + 1;
        if (Files::Claim(GameCoreData::DirectorySaveGet())) Scenes::Replace("Start");
    }

private:
    double ask_at_ = 0;
};

const auto described = Describe<AlreadyOpen>("AlreadyOpen");

}  // namespace
