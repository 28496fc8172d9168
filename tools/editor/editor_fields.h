#pragma once

#include <functional>
#include <string>
#include <vector>

namespace vantrel {

class LevelDocument;

enum class FieldKind { Number, Choice, Switch, Text };

/// A value that can be read and changed in a panel: a number, one of a few words, a switch, or a text.
struct EditorField {
    std::string Name;
    FieldKind Kind{};
    int Value = 0, Min = 0, Max = 1;
    int Step = 1;                      ///< only its multiples can be set
    std::vector<std::string> Choices;  ///< from `Min` on
    std::string Text;
    bool IsTypedAnew = false;  ///< a click into the text empties it
    std::string Help;          ///< a line for whoever wonders what it does
    std::function<void(int)> Set;
    /// Takes a new text. False for an invalid one, which changes nothing.
    std::function<bool(const std::string&)> SetText;
};

/// The fields that matter for the tiles that are selected or placed; without any, those of the board and the
/// level.
std::vector<EditorField> GetTileFields(LevelDocument& document);
std::vector<EditorField> GetLevelFields(LevelDocument& document);

}  // namespace vantrel
