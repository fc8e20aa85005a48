// A panel that never opens: it takes no input, draws nothing and stays minimized. Deals and hub are such
// panels too.
#pragma once

#include <map>
#include <string>

#include "platformlib/zevro.h"

struct zevro_MoreGamesUI {
    virtual ~zevro_MoreGamesUI() = default;
    std::map<std::string, std::string> properties;
};
