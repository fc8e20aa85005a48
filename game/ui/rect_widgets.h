// Helpers like those of rect_lib.h, for the game's own widgets: ribbons, buttons, badges, texts that appear
// letter by letter, and pictures by name or by the id of an item or character.
#pragma once

#include "game/ui/rect_content.h"

namespace RectLib {

// ---- Texts that appear letter by letter
void SetTextRunning(Object go, std::string_view text);
void SetTextRunningChar(Object go, float t);       // `t`: the visible share, 0 to 1
void SetTextRunningAlpha(Object go, float alpha);  // takes effect with the next update
void SetTextRunningUpdate(Object go);

// ---- Widgets that fit their text
void SetFlexibleTitleTerm(Object go, std::string_view term);
void SetFlexibleTitleText(Object go, std::string_view text);
std::string GetFlexibleTitleText(Object go);
void SetFlexibleButtonTerm(Object go, std::string_view term);
void SetFlexibleButtonText(Object go, std::string_view text);
void SetFlexibleButtonCallback(Object go, Pointer::Listener CALLBACK);
float GetFlexibleButtonW(Object go);  // in its parent's units
void SetFlexibleCounter(Object go, int counter);
void SetTextUniformBaseW(Object go, float W);

// ---- Offsets from the template's position. `anyway`: also for objects without MakeOffset.
void SetOffsetX(Object go, float x, bool anyway);
void SetOffsetY(Object go, float y, bool anyway);
void SetOffsetInitX(Object go, float x, bool anyway);  // changes that position itself
void SetOffsetInitY(Object go, float y, bool anyway);

// ---- Pictures by name. Ids below 1 show nothing.
void SetImageResource(Object go, std::string_view image_name);
void SetImageStreaming(Object go, std::string_view image_name);
void SetInvBigIcon(Object go, int inv_id);
void SetColBigIcon(Object go, int inv_id);
void SetCharSmallIcon(Object go, int char_id);
void SetCharBigIcon(Object go, int char_id);

}  // namespace RectLib
