#pragma once

#include <string>
#include <string_view>

#include "engine/records/type_of.h"

namespace vantrel {

/// Reads a text that has no replacement: an invalid value costs the rest of its own field, and no
/// more. The first fault is named. False for what is no object at all.
bool ReadEachField(std::string_view text, const TypeInfo& type, void* record, std::string* fault);

}  // namespace vantrel
