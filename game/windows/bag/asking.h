// The sign on a thing with which the player asks friends for one of it. It is there while somebody can be asked.
#pragma once

#include "engine/scene/object.h"

void OfferAsking(Object icon, int item_id);
