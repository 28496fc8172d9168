/*
 * Turns the bytes typed in a frame into edits, and tells listeners when the text changes or the
 * editing ends. OnUpdate lets Type edit a copy of the text and hands it to Show, which raises at
 * most one event for all the keys together. The caret counts bytes and the selection is all or
 * nothing; Type changes both along with the text it is given, so they must belong to that text.
 */
#include "engine/ui/input_field.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/device/device.h"
#include "engine/input/input.h"
#include "engine/input/keys.h"
#include "engine/scene/scene.h"

namespace vantrel {

namespace {

/// A character is one byte, or a first one and others that continue it.
bool Continues(char byte) { return (byte & 0xC0) == 0x80; }

// Goes to the first byte of the character before: in "aé" from 3, past the continuing byte at 2,
// to 1. At 0 it stays.
size_t Before(const std::string& text, size_t place) {
    if (place > 0) --place;
    while (place > 0 && Continues(text[place])) --place;
    return place;
}

size_t After(const std::string& text, size_t place) {
    if (place < text.size()) ++place;
    while (place < text.size() && Continues(text[place])) ++place;
    return place;
}

}  // namespace

void InputField::Type(std::string& text, std::string_view keys) {
    bool isTaken = false;
    for (const char key : keys) {
        switch (key) {
            case Keys::Left:
                _caret = Deselect() ? 0 : Before(text, _caret);
                break;
            case Keys::Right:
                _caret = Deselect() ? text.size() : After(text, _caret);
                break;
            case Keys::Home:
                Deselect();
                _caret = 0;
                break;
            case Keys::End:
                Deselect();
                _caret = text.size();
                break;
            case Keys::Back:
                if (!EraseSelection(text)) {
                    const size_t end = std::exchange(_caret, Before(text, _caret));
                    text.erase(_caret, end - _caret);
                }
                break;
            case Keys::Delete:
                if (!EraseSelection(text)) text.erase(_caret, After(text, _caret) - _caret);
                break;
            case Keys::Control('A'):
                _hasSelection = !text.empty();
                break;
            case Keys::Control('V'):
                Paste(text);
                break;
            default:
                // A character's first byte decides for those that continue it, so a refused one
                // leaves no stray bytes.
                if (!Continues(key)) isTaken = MakeRoom(text, key);
                if (isTaken) text.insert(_caret++, 1, key);
        }
    }
}

bool InputField::EraseSelection(std::string& text) {
    if (!Deselect()) return false;
    text.clear();
    _caret = 0;
    return true;
}

bool InputField::MakeRoom(std::string& text, char key) {
    // Unsigned, or bytes from 0x80 on could be negative and pass for controls. The check comes
    // before the selection is erased, so a refused control leaves the text alone.
    const bool isControl = static_cast<unsigned char>(key) < ' ' && !(_hasLines && key == '\n');
    if (isControl) return false;
    EraseSelection(text);
    // Counted after the selection is gone, so a full field still takes a letter in its place.
    return _characterLimit <= 0 ||
           std::ranges::count_if(text, [](char byte) { return !Continues(byte); }) < _characterLimit;
}

void InputField::Paste(std::string& text) {
    if (!Engine().device) return;
    std::string pasted = Engine().device->Clipboard();
    std::erase_if(pasted, [](char c) {  // what would be keys
        return (static_cast<unsigned char>(c) < ' ' && c != '\n') || c == Keys::Delete;
    });
    constexpr size_t longestCharacter = 4;
    if (_characterLimit > 0)  // a clipboard may hold a whole book
        pasted.resize(std::min(pasted.size(), longestCharacter * static_cast<size_t>(_characterLimit)));
    // This runs within Type, but with the control characters gone the pasted text cannot ask for
    // another paste.
    Type(text, pasted);
}

void InputField::Show(std::string text) {
    if (text == _text) return;
    _text = std::move(text);
    OnValueChanged.Raise(_text);
}

void InputField::SetText(std::string_view text) {
    std::string next;
    _caret = 0;
    Deselect();
    // Built by Type from nothing, so the limit and the rule for line ends hold here too. The caret
    // has to be 0 before, to match the empty text.
    Type(next, text);
    Show(std::move(next));
}

void InputField::Focus() {
    if (!IsInteractable()) return;
    Engine().input->Select(&Object());
    _isEditing = true;
}

void InputField::FocusNext() {
    const SceneObject* root = &Object();
    while (root->Parent()) root = root->Parent();
    std::vector<InputField*> fields = root->GetAllBelow<InputField>();
    // For A, B, C with this as B the order becomes C, A, B. The step past this field relies on the
    // list holding it.
    std::ranges::rotate(fields, std::ranges::find(fields, this) + 1);
    for (InputField* next : fields) {
        if (next == this || !Engine().input->CanTouch(Object().GetScene(), next->Object())) continue;
        next->Focus();
        // Its OnUpdate may still run in this frame and would read the same keys again.
        next->_focusedIn = Engine().clock->Frame();
        return;
    }
}

void InputField::OnPointerClick(const PointerEvent&) {
    constexpr double doubleClick = 0.5;
    const double now = Engine().clock->RealTime();
    Focus();
    _caret = _text.size();
    _hasSelection = now - std::exchange(_clickedAt, now) < doubleClick && !_text.empty();
}

void InputField::OnUpdate() {
    if (!_isEditing || _focusedIn == Engine().clock->Frame()) return;
    Input& input = *Engine().input;
    if (input.Selected() != &Object()) return EndEdit();
    const std::string_view keys = input.EnteredText();
    const size_t end = keys.find_first_of(_hasLines ? "\t" : "\n\t");
    std::string text = _text;
    Type(text, keys.substr(0, end));
    Show(std::move(text));
    if (end == std::string_view::npos) return;
    // Let go before the listeners run: if one focuses the field again in OnSubmit, the check below
    // sees it and the editing goes on.
    input.Select(nullptr);
    if (keys[end] == Keys::Tab)
        FocusNext();
    else
        OnSubmit.Raise(_text);
    if (input.Selected() != &Object()) EndEdit();
}

void InputField::OnDisable() {
    Selectable::OnDisable();
    EndEdit();
}

void InputField::EndEdit() {
    Deselect();
    // Reset before the event, so that a second call raises nothing and a listener may focus the
    // field again.
    if (std::exchange(_isEditing, false)) OnEndEdit.Raise(_text);
}

}  // namespace vantrel
