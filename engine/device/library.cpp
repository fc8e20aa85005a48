#include "engine/device/library.h"

#include <SDL.h>

#include "engine/base/log.h"

SharedLibrary::SharedLibrary(const Files::Path& file) : native_(SDL_LoadObject(file.c_str())) {
    if (!native_) Log::Error("the library can't be opened: ", std::string_view(SDL_GetError()));
}

void* SharedLibrary::Address(const char* name) const {
    return native_ ? SDL_LoadFunction(native_, name) : nullptr;
}
