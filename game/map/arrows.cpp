#include "game/map/arrows.h"

void MapArrows::MapArrowLocShowDelayed(int) {}
void MapArrows::MapArrowShowDelayed(std::string_view) {}
void MapArrows::MapArrowNightShowDelayed() {}
void MapArrows::MapArrowCollectionShowDelayed(int, int) {}
void MapArrows::MapArrowShopShowDelayed(int) {}
void MapArrows::MapArrowInventoryShowDelayed(int) {}
void MapArrows::MapArrowPointItemInHO(int, bool) {}
void MapArrows::ShowGiftLocation(int) {}
void MapArrows::MapArrowHuntKind(int) {}
void MapArrows::MapArrowClear() {}
bool MapArrows::LookAgain() { return false; }
void MapArrows::PointArrowAtNextHO() {}
int MapArrows::TaskShowArrow(int) { return {}; }
void MapArrows::MapArrowShow(std::string_view) {}
void MapArrows::MapArrowHide() {}
bool MapArrows::MapArrowIsPointingTarget() const { return {}; }
void MapArrows::BtnMapArrow() {}
void MapArrows::StepArrows() {}
