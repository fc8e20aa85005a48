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

bool NativeUpdateService::RevertUpdates() { return LIBRARY(zevro_IUpdateService_RevertUpdates)(self_); }
NativeUpdateService::Status NativeUpdateService::GetStatus() const {
    return static_cast<Status>(LIBRARY(zevro_IUpdateService_GetStatus)(self_));
}
NativeUpdateService::TStatusDetails NativeUpdateService::GetStatusDetails() const {
    const zevro_TStatusDetails details = LIBRARY(zevro_IUpdateService_GetStatusDetails)(self_);
    return {details.PercentProgress, details.BytesPerSecond};
}
uint32_t NativeUpdateService::GetRevision() const { return LIBRARY(zevro_IUpdateService_GetRevision)(self_); }

void ShowAppNeedsUpdateMessage() { LIBRARY(zevro_ShowAppNeedsUpdateMessage)(); }

}  // namespace zevro
