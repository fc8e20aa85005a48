// Shows a character's picture as the child "CHAR" of each holder, replacing the previous one.
#pragma once

#include "engine/template/forms.h"

void ShowSpeaker(const FormObject& holders, int char_id);

// Shows the character who guides the player at this point of the story, and the character's name.
void ShowGuide(const FormObject& holders, const FormObject& names);
