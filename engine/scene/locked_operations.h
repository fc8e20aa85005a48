// Some operations may be called by name only under a condition, whoever calls them: a button, a clip, a script.
#pragma once

#include <functional>
#include <string_view>

// True: the call does nothing. Set by the game, which locks its developers' buttons.
inline std::function<bool(std::string_view component, std::string_view operation)> is_operation_locked;
