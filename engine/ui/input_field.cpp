#include "engine/ui/input_field.h"

#include <algorithm>

#include "engine/input/input.h"
#include "engine/input/keys.h"
#include "engine/scene/scene.h"

namespace vantrel {

namespace {

/// A character is one byte, or a first one and others that continue it.
bool Continues(char byte) { return (byte & 0xC0) == 0x80; }

}  // namespace

std::string InputField::Typed(std::string text, std::string_view keys) const {
    bool isTaken = false;
    for (const char key : keys) {
        if (key == '\b') {
            while (!text.empty() && Continues(text.back())) text.pop_back();
            if (!text.empty()) text.pop_back();
            continue;
        }
        if (!Continues(key)) {
            const auto length = std::ranges::count_if(text, [](char byte) { return !Continues(byte); });
            const bool isControl = static_cast<unsigned char>(key) < ' ' || key == Keys::Delete;
            isTaken = !isControl && (_characterLimit <= 0 || length < _characterLimit);
        }
        if (isTaken) text += key;
    }
    return text;
}

void InputField::SetText(std::string_view text) {
    std::string next = Typed({}, text);
    if (next == _text) return;
    _text = std::move(next);
    OnValueChanged.Raise(_text);
}

void InputField::Focus() {
    if (!IsInteractable()) return;
    Engine().input->Select(&Object());
    _isEditing = true;
}

void InputField::OnPointerClick(const PointerEvent& event) {
    if (event.button == 0) Focus();
}

void InputField::OnUpdate() {
    if (!_isEditing) return;
    Input& input = *Engine().input;
    if (input.Selected() != &Object()) return EndEdit();
    const std::string_view keys = input.EnteredText();
    const size_t lineEnd = keys.find('\n');
    SetText(Typed(_text, keys.substr(0, lineEnd)));
    if (lineEnd == std::string_view::npos) return;
    input.Select(nullptr);
    OnSubmit.Raise(_text);
    EndEdit();
}

void InputField::OnDisable() {
    Selectable::OnDisable();
    EndEdit();
}

void InputField::EndEdit() {
    if (std::exchange(_isEditing, false)) OnEndEdit.Raise(_text);
}

}  // namespace vantrel
