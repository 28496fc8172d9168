#pragma once

#include <string>
#include <string_view>
#include <utility>

#include "engine/base/event.h"
#include "engine/ui/selectable.h"

namespace vantrel {

/// Takes what is typed, from the click on it until the line ends or something else is pressed. Tab goes on to
/// the next field, and a double click selects all of it. It only keeps the text; the label that shows it has
/// to follow `OnValueChanged`.
class InputField : public Selectable {
public:
    const std::string& Text() const { return _text; }
    void SetText(std::string_view text);
    /// Takes what is typed from now on, as after a click on it.
    void Focus();
    bool IsEditing() const { return _isEditing; }
    /// Where the next letter goes: the number of bytes before it.
    size_t Caret() const { return _caret; }
    /// Whether all of it is selected: the next letter takes its place.
    bool HasSelection() const { return _hasSelection; }

    Event<const std::string&> OnValueChanged;
    /// The line was ended. `OnEndEdit` follows, unless a listener has focused the field again, to have its
    /// text mended.
    Event<const std::string&> OnSubmit;
    Event<const std::string&> OnEndEdit;

    void OnPointerClick(const PointerEvent& event) override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    /// Does what the keys say, as far as the limit allows.
    void Type(std::string& text, std::string_view keys);
    /// Whether a letter that begins with this byte may be written. What is selected makes room for it.
    bool MakeRoom(std::string& text, char key);
    bool EraseSelection(std::string& text);
    bool Deselect() { return std::exchange(_hasSelection, false); }
    void Paste(std::string& text);
    void Show(std::string text);
    void EndEdit();
    void FocusNext();

    std::string _text;
    int _characterLimit = 0;  ///< 0 for none
    bool _hasLines = false;   ///< the key that ends a line begins another one
    size_t _caret = 0;
    bool _isEditing = false, _hasSelection = false;
    double _clickedAt = -1;  ///< in real time
    int64_t _focusedIn = 0;  ///< the frame in which it got the focus: its keys were typed before

    BOOST_DESCRIBE_CLASS(InputField, (Selectable), (), (), (_text, _characterLimit, _hasLines))
};

}  // namespace vantrel
