#pragma once

#include <functional>
#include <string>
#include <vector>

namespace vantrel {

class LevelDocument;

/// A value that can be read and changed in a panel: a number, one of a few words, a switch, or a text.
struct EditorField {
    enum class Kind { Number, Choice, Switch, Text };

    std::string Name;
    EditorField::Kind Kind{};
    int Value = 0, Min = 0, Max = 1;
    std::vector<std::string> Choices;  ///< from `Min` on
    std::string Text;
    std::function<void(int)> Set;
    /// What it does not understand changes nothing.
    std::function<void(const std::string&)> SetText;
};

/// Those that matter for the tiles that are selected or placed; without any, those of the board and the
/// level.
std::vector<EditorField> GetTileFields(LevelDocument& document);
std::vector<EditorField> GetLevelFields(LevelDocument& document);

}  // namespace vantrel
