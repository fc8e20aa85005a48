// Small files beside the progress: the device's settings, and the time spent on downloads.
#include "engine/device/device.h"
#include "game/data/downloads.h"
#include "game/data/player/saved_fields.h"
#include "game/data/player/settings.h"
#include "game/data/player/versions.h"
#include "game/data/tools/log_names.h"
#include "game/data/tools/packed_xml.h"

namespace GameCoreData {

namespace {

struct StatusFile {
    const char* name;
    SavedFields fields;
    std::string on_disk;  // the content as last written in this run

    // Writes the file if it has changed. A failure is logged, and the next call tries again.
    void Save() {
        pugi::xml_document document;
        fields.Write(document.append_child("Data"));
        std::string text = XmlText(document);
        if (text != on_disk && WritePackedXml(name, document)) on_disk = std::move(text);
    }
    void Load() {
        pugi::xml_document document;
        if (ReadPackedXml(name, document)) fields.Read(document.child("Data"));
    }
};

StatusFile device{"device.status",
                  {
                      Value("bCheatIconsEnabled", bCheatIconsEnabled),
                      Value("LastReportIncLevel", LastReportIncLevel),
                  },
                  {}};
StatusFile downloads{"bundle_download.status", {Value("bundle_download_time", bundle_download_time)}, {}};

}  // namespace

void SaveDeviceStatus() { device.Save(); }
void LoadDeviceStatus() { device.Load(); }
void SaveBundleDownloadStatus() { downloads.Save(); }
void LoadBundleDownloadStatus() { downloads.Load(); }

void LoadDynamicUpdateStatus() {
    bCheatDravoAccount = BuildVersion::kForDevelopers && Device::Current().name == kDeveloperDevice;
    bCheatBtnEnabled = false;
    LoadDeviceStatus();
    LoadBundleDownloadStatus();
}

}  // namespace GameCoreData
