// The MD5 sum of a file, by which bundles are told apart and damage is seen. It is no protection against people.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/files.h"

std::string Md5(std::string_view content);       // 32 hexadecimal digits
std::string Md5OfFile(const Files::Path& file);  // a piece at a time; empty: it can't be read
