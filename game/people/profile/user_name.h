#pragma once

#include <string>
#include <string_view>

namespace vantrel {

/// The text without the white space around it.
std::string Trimmed(std::string_view text);

/// Whether a player may be called so: at least two Latin letters, digits, blanks, "_" and "-", and nothing
/// else.
bool IsNameValid(std::string_view name);

/// The length of a text in characters, not in bytes.
size_t LengthOf(std::string_view text);

}  // namespace vantrel
