#include "game/match3/view/m3_level_manager.h"

namespace {

const auto described = Describe<M3LevelManager>("M3LevelManager");

}  // namespace

bool M3LevelManager::LoadLevel(int level_id, bool is_blast, int) {
    level_id_ = level_id;
    is_blast_ = is_blast;
    status_ = GameState::WaitForPopup;
    return true;
}
void M3LevelManager::Play() { status_ = GameState::Playing; }
void M3LevelManager::Unload() { status_ = GameState::Map; }
const Match3::Board* M3LevelManager::Rules() const { return nullptr; }
void M3LevelManager::AddLimit(int) {}
Picture M3LevelManager::GoalIcon(int) const { return {}; }
int M3LevelManager::GoalLeft(int) const { return 0; }
float M3LevelManager::ResourceShare() const { return 0; }
int M3LevelManager::FieldCount() const { return 1; }
void M3LevelManager::LookAt(float) {}
bool M3LevelManager::Use(Match3::Tool, int) { return false; }
bool M3LevelManager::Shuffle() { return false; }
void M3LevelManager::TurnInto(int, Match3::Kind) {}
std::vector<int> M3LevelManager::PlainCells() const { return {}; }
int M3LevelManager::CellAt(int, int) const { return -1; }
Object M3LevelManager::SquareOf(int) const { return {}; }
Object M3LevelManager::FieldObject() const { return {}; }
void M3LevelManager::Shake(int, Vec2) {}
void M3LevelManager::RemoveItemSelection() {}
bool M3LevelManager::IsQuiet() const { return true; }
bool M3LevelManager::DragBlocked() const { return status_ != GameState::Playing; }
void M3LevelManager::BtnSkipPreWin() {}
