// Shows who speaks: the person's picture as the child "CHAR" of these holders, instead of who was there.
#pragma once

#include "engine/template/forms.h"

void ShowSpeaker(const FormObject& holders, int char_id);

// The guide of the story so far, with his name.
void ShowGuide(const FormObject& holders, const FormObject& names);
