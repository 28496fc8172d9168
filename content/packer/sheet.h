#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "content/packer/art.h"

namespace vantrel {

/// Draws all pictures side by side, each with its name and size. False when the file can't be written.
bool WriteSheet(const std::map<std::string, Art>& arts, const std::filesystem::path& file);

}  // namespace vantrel
