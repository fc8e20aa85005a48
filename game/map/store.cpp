#include "game/map/store.h"

#include "game/data/bank.h"
#include "game/data/services.h"
#include "game/map/platform.h"

void MapStore::TryBuy(std::string_view product_code) {
    GameCoreData::DbgLog(Text::Cat("mapZoom::TryBuy ", product_code));
    zevro::RequestPurchase(product_code);
}
void MapStore::TryBuyGold(int id) { TryBuy(GameCoreData::BankGetProductCodeBySlotID(id)); }
void MapStore::TryBuyCrystal(int id) { TryBuyGold(id + 10); }
