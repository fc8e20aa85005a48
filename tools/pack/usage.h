// Which pictures the templates and scenes of a bundle name.
#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "tools/pack/report.h"

// Each with the first place that names it: "title_violet" for "title_violet.L" as well.
std::map<std::string, Place> PicturesUsed(const std::filesystem::path& bundle);
