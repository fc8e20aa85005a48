// The player's wish list as a post for his friends in a social network. Few stores have one.
#pragma once

void ShareWishes();
