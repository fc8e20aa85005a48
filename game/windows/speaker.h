// Shows who speaks: the person's picture as the child "CHAR" of these holders, instead of who was there.
#pragma once

#include "engine/template/forms.h"

void ShowSpeaker(const FormObject& holders, int char_id);
