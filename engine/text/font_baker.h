#pragma once

#include <optional>
#include <string>

#include "engine/text/font_file.h"

namespace vantrel {

struct BakedFont {
    FontFile file;
    std::string distances;  ///< the page, one byte a pixel
};

/// Prepares a font for the game: fields for the given characters (UTF-8), and for "missing". None, with an
/// error, when the bytes are no font.
std::optional<BakedFont> BakeFont(std::string_view font, std::string_view characters, std::string* error);

}  // namespace vantrel
