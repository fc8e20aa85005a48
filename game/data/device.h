// What the game wants to know about the device: folders, strength, the shape of its screen, its language.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/files.h"

namespace GameCoreData {

Files::Path DirectorySaveGet();            // progress and status files
Files::Path DirectoryDownloadBundleGet();  // downloaded content; made when it is missing

// In bytes. A device that does not say counts as one with room enough.
int64_t DeviceGetFreeDiskSpace(const Files::Path& folder = DirectorySaveGet());

// How strong the device is: by its memory, which chooses the variants of the content...
enum class PerformanceType { LOW = 0, MEDIUM = 1, HIGH = 2, ANY = 255 };
inline PerformanceType PERFORMANCE_TYPE = PerformanceType::ANY;  // ANY: decided when first asked
PerformanceType PerformanceTypeGet();
void PerformanceTypeSet(PerformanceType type);

// ...and by its chip, which chooses the particle effects.
inline PerformanceType PERFORMANCE_PARTICLE_TYPE = PerformanceType::HIGH;
std::string DeviceGetSOC();  // empty on a device that does not name its chip
PerformanceType ParticleTypeOfChip(std::string_view chip);
void PerformanceParticleTypeSet();
PerformanceType PerformanceParticleTypeGet();
PerformanceType PerformanceDisableTypeGet();  // the weaker of the two

bool IsMobileSquare();  // a tablet or a desk's screen
bool DeviceAutoRotationIsOn();
bool AndroidCheckAudioFocus();  // the game may be heard

// Tells analytics when the kind of input changes. Called every frame.
void ReportInputTypeEvent(std::string_view type_name = "touch");

// The player's language by its code. The platform's choice counts before the device's, if the game speaks it.
std::string GetSystemLanguage();
// Of a locale such as "zh-Hans". None when the game does not speak it: then setting it changes nothing.
std::optional<std::string> GetSystemLanguageID(std::string_view locale);
void SetSystemLanguageID(std::string_view locale);

}  // namespace GameCoreData
