#include "game/platform/bindings/library.h"

#include "engine/base/log.h"
#include "engine/device/device.h"

const SharedLibrary& PlatformLibrary() {
    static const SharedLibrary library(Device::Current().program_folder / "libzevrolib.so");
    return library;
}

void LogMissingEntry(const char* name) {
    if (PlatformLibrary()) Log::Error("the platform library has no \"", std::string_view(name), "\"");
}
