// A different platform library for tests: it has few functions, never answers an offer, and opens its panel
// at once. The panel is a green square in the upper left corner, which receives taps and closes with Escape.
#include "platformlib/zevro.h"

namespace {

void* context;
zevro_Image (*create_image)(void*, uint32_t, uint32_t, const void*, int32_t);
void (*destroy_image)(void*, zevro_Image);
void (*draw_image)(void*, zevro_Image, float, float, float, float, float, float, zevro_TRect, uint32_t);

zevro_Image square;
int32_t state = 100;

}  // namespace

struct zevro_GraphicsDevice {
} device;
struct zevro_MoreGamesUI {
} panel;

void zevro_ShowOffer(const char*) {}
void zevro_DispatchOfferEvents(void*, void (*)(void*, zevro_TOfferDisplaySettings*),
                               void (*)(void*, const zevro_TOfferEvent*)) {}

zevro_GraphicsDevice* zevro_CGraphicsDevice_New(
    void* game, zevro_TRect (*)(void*),
    zevro_Image (*create)(void*, uint32_t, uint32_t, const void*, int32_t),
    void (*destroy)(void*, zevro_Image),
    void (*draw)(void*, zevro_Image, float, float, float, float, float, float, zevro_TRect, uint32_t),
    float (*)(void*), void (*)(void*, zevro_Image), int32_t (*)(void*, zevro_Image), zevro_TRect (*)(void*)) {
    context = game;
    create_image = create;
    destroy_image = destroy;
    draw_image = draw;
    return &device;
}
void zevro_CGraphicsDevice_Delete(zevro_GraphicsDevice*) {}

zevro_MoreGamesUI* zevro_CreateMoreGamesUI(zevro_GraphicsDevice*) { return &panel; }
int32_t zevro_IMoreGamesUI_GetState(zevro_MoreGamesUI*) { return state; }
int32_t zevro_IMoreGamesUI_Render(zevro_MoreGamesUI*) {
    if (state == 0) return 0;
    // Of these four pixels only the first two are shown.
    constexpr uint32_t kGreen = 0xFF00FF00, kRed = 0xFF0000FF, kPixels[] = {kGreen, kGreen, kGreen, kRed};
    if (!square) square = create_image(context, 4, 1, kPixels, 0);
    draw_image(context, square, 50, 0, 0, 100, 20, 20, {0, 0, 2, 1}, 0xFFFFFFFF);
    return 1;
}
int32_t zevro_IMoreGamesUI_OnPointerPressed(zevro_MoreGamesUI*, int32_t x, int32_t y) {
    return x >= 20 && x < 120 && y >= 20 && y < 120;
}
int32_t zevro_IMoreGamesUI_OnKeyPressed(zevro_MoreGamesUI*, int32_t keyCode) {
    const bool closes = keyCode == 0x4000001B && state != 0;
    if (closes) state = 0;
    return closes;
}
void zevro_IMoreGamesUI_Dispose(zevro_MoreGamesUI*) { destroy_image(context, square); }
