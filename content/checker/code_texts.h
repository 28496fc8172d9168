#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace vantrel {

/// A text that the code says to players, which each language has to know.
struct CodeText {
    std::string place;  ///< "game/level/play/….cpp:12"
    std::string text;
};
/// All of them, in a file of the code: what it hands to the functions that translate.
std::vector<CodeText> TextsInCode(const std::filesystem::path& file);

}  // namespace vantrel
