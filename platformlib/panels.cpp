#include "platformlib/panel.h"
#include "platformlib/service.h"

// What panels would draw with and tell of. No panel here uses them, but each stands for something of the
// game's that must be given back.
struct zevro_GraphicsDevice {};
struct zevro_DealsUIEventHandler {};
struct zevro_DealsUI : zevro_MoreGamesUI {};

zevro_GraphicsDevice* zevro_CGraphicsDevice_New(
    void*, zevro_TRect (*)(void*), zevro_Image (*)(void*, uint32_t, uint32_t, const void*, int32_t),
    void (*)(void*, zevro_Image),
    void (*)(void*, zevro_Image, float, float, float, float, float, float, zevro_TRect, uint32_t),
    float (*)(void*), void (*)(void*, zevro_Image), int32_t (*)(void*, zevro_Image), zevro_TRect (*)(void*)) {
    return new zevro_GraphicsDevice;
}
void zevro_CGraphicsDevice_Delete(zevro_GraphicsDevice* self) { delete self; }

zevro_MoreGamesUI* zevro_CreateMoreGamesUI(zevro_GraphicsDevice*) { return new zevro_MoreGamesUI; }
int32_t zevro_ShouldCreateLandingPageUI() { return 0; }
zevro_MoreGamesUI* zevro_CreateLandingPageUIEx(zevro_GraphicsDevice*) { return new zevro_MoreGamesUI; }

int32_t zevro_IMoreGamesUI_GetState(zevro_MoreGamesUI*) { return 0; }
int32_t zevro_IMoreGamesUI_SetState(zevro_MoreGamesUI*, int32_t state) { return state == 0; }
int32_t zevro_IMoreGamesUI_Render(zevro_MoreGamesUI*) { return 0; }
int32_t zevro_IMoreGamesUI_OnPointerPressed(zevro_MoreGamesUI*, int32_t, int32_t) { return 0; }
int32_t zevro_IMoreGamesUI_OnPointerReleased(zevro_MoreGamesUI*, int32_t, int32_t) { return 0; }
int32_t zevro_IMoreGamesUI_OnPointerMoved(zevro_MoreGamesUI*, int32_t, int32_t) { return 0; }
int32_t zevro_IMoreGamesUI_OnPointerWheel(zevro_MoreGamesUI*, int32_t, int32_t, int32_t, int32_t) {
    return 0;
}
int32_t zevro_IMoreGamesUI_OnKeyPressed(zevro_MoreGamesUI*, int32_t) { return 0; }
int32_t zevro_IMoreGamesUI_OnKeyReleased(zevro_MoreGamesUI*, int32_t) { return 0; }
int32_t zevro_IMoreGamesUI_OnChar(zevro_MoreGamesUI*, uint32_t) { return 0; }
const char* zevro_IMoreGamesUI_GetProperty(zevro_MoreGamesUI* panel, const char* key) {
    const auto known = panel->properties.find(Text(key));
    return known == panel->properties.end() ? nullptr : known->second.c_str();
}
int32_t zevro_IMoreGamesUI_SetProperty(zevro_MoreGamesUI* panel, const char* key, const char* value) {
    panel->properties[Text(key)] = Text(value);
    return 1;
}
void zevro_IMoreGamesUI_SetEventHandler(zevro_MoreGamesUI*, void*, void (*)(void*, const char*)) {}
void zevro_IMoreGamesUI_Dispose(zevro_MoreGamesUI*) {}
void zevro_IMoreGamesUI_Release(zevro_MoreGamesUI* panel) { delete panel; }

zevro_DealsUIEventHandler* zevro_CDealsUIEventHandler_New(void*, void (*)(void*, uint32_t),
                                                          void (*)(void*, uint32_t)) {
    return new zevro_DealsUIEventHandler;
}
void zevro_CDealsUIEventHandler_Delete(zevro_DealsUIEventHandler* self) { delete self; }

// A strip without items.
zevro_DealsUI* zevro_CreateDealsUI(zevro_GraphicsDevice*, zevro_DealsUIEventHandler*) {
    return new zevro_DealsUI;
}
zevro_MoreGamesUI* zevro_IDealsUI_GetMoreGamesUI(zevro_DealsUI* deals) { return deals; }
uint32_t zevro_IDealsUI_GetItemsCount(zevro_DealsUI*) { return 0; }
float zevro_IDealsUI_GetItemWidth(zevro_DealsUI*, uint32_t) { return 0; }
float zevro_IDealsUI_GetItemHeight(zevro_DealsUI*, uint32_t) { return 0; }
float zevro_IDealsUI_GetItemX(zevro_DealsUI*, uint32_t) { return 0; }
float zevro_IDealsUI_GetItemY(zevro_DealsUI*, uint32_t) { return 0; }
void zevro_IDealsUI_SetItemX(zevro_DealsUI*, uint32_t, float) {}
void zevro_IDealsUI_SetItemY(zevro_DealsUI*, uint32_t, float) {}
void zevro_IDealsUI_SetItemColor(zevro_DealsUI*, uint32_t, uint32_t) {}
void zevro_IDealsUI_EnableItem(zevro_DealsUI*, uint32_t, int32_t) {}
