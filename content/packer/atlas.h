#pragma once

#include <map>
#include <string>

#include "content/packer/art.h"

namespace vantrel {

class BundleWriter;

/// Packs the pictures into as few atlas pages as possible; large ones get a page of their own.
void AddAtlas(BundleWriter& bundle, const std::map<std::string, Art>& arts);

}  // namespace vantrel
