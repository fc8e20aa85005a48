// The small files beside the progress: what belongs to this device, and the time that downloads took.
#include "engine/device/device.h"
#include "game/data/downloads.h"
#include "game/data/log_names.h"
#include "game/data/packed_xml.h"
#include "game/data/saved_fields.h"
#include "game/data/settings.h"
#include "game/data/versions.h"

namespace GameCoreData {

namespace {

const SavedFields kDeviceStatus = {
    Value("bCheatIconsEnabled", bCheatIconsEnabled),
    Value("LastReportIncLevel", LastReportIncLevel),
};
const SavedFields kDownloadStatus = {
    Value("bundle_download_time", bundle_download_time),
};

void Save(const char* name, const SavedFields& fields) {
    pugi::xml_document document;
    fields.Write(document.append_child("Data"));
    (void)WritePackedXml(name, document);               // a failure is in the log; the next write repairs it
}

void Load(const char* name, const SavedFields& fields) {
    pugi::xml_document document;
    if (ReadPackedXml(name, document)) fields.Read(document.child("Data"));
}

}  // namespace

void SaveDeviceStatus() { Save("device.status", kDeviceStatus); }
void LoadDeviceStatus() { Load("device.status", kDeviceStatus); }
void SaveBundleDownloadStatus() { Save("bundle_download.status", kDownloadStatus); }
void LoadBundleDownloadStatus() { Load("bundle_download.status", kDownloadStatus); }

void LoadDynamicUpdateStatus() {
    bCheatDravoAccount = BuildVersion::kForDevelopers && Device::Current().name == kDeveloperDevice;
    bCheatBtnEnabled = false;
    LoadDeviceStatus();
}

}  // namespace GameCoreData
