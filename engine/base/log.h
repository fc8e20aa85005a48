// What the program has to say about itself. A line names what went wrong and where.
#pragma once

#include <functional>
#include <string_view>

#include "engine/base/text.h"

namespace Log {

enum class Kind { Info, Warning, Error };

void Write(Kind kind, std::string_view line);  // very long lines are cut

template <class... Parts>
void Info(const Parts&... parts) {
    Write(Kind::Info, Text::Cat(parts...));
}
template <class... Parts>
void Warning(const Parts&... parts) {
    Write(Kind::Warning, Text::Cat(parts...));
}
template <class... Parts>
void Error(const Parts&... parts) {
    Write(Kind::Error, Text::Cat(parts...));
}

// Hears every line from now on, on the thread that wrote it. Returns what Forget takes.
using Listener = std::function<void(Kind, std::string_view)>;
int Listen(Listener listener);
void Forget(int listener);

}  // namespace Log
