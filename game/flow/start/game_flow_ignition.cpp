#include "game/flow/start/game_flow_ignition.h"

#include "engine/base/screen.h"

namespace {

const auto described = Describe<GameFlowIgnition>("GameFlowIgnition");

}  // namespace

void GameFlowIgnition::FixScale() {
    const float scale = std::max(1.0f, Screen::Height() / Screen::kWidth);
    object.SetScale({scale, scale});
}
