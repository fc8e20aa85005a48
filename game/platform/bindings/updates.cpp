#include "game/platform/bindings/updates.h"

#include "game/platform/bindings/library.h"
#include "platformlib/zevro.h"

namespace zevro {

std::unique_ptr<NativeUpdateService> CreateUpdateService(std::string_view name, std::string_view site,
                                                         std::string_view clientID) {
    return std::make_unique<NativeUpdateService>(LIBRARY(zevro_CreateUpdateService)(name, site, clientID));
}

NativeUpdateService::~NativeUpdateService() { LIBRARY(zevro_IUpdateService_Release)(self_); }

std::optional<std::string> NativeUpdateService::GetLocalPath() const {
    return Copied(LIBRARY(zevro_IUpdateService_GetLocalPath)(self_));
}
void NativeUpdateService::CheckUpdates() { LIBRARY(zevro_IUpdateService_CheckUpdates)(self_); }
bool NativeUpdateService::ApplyUpdates() { return LIBRARY(zevro_IUpdateService_ApplyUpdates)(self_); }

}  // namespace zevro
