#include "framework/ui/typed_text.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/scene/scene.h"
#include "engine/text/label.h"
#include "engine/ui/input_field.h"

namespace vantrel {

void TypedText::OnUpdate() {
    auto& input = *Object().Parent()->Get<InputField>();
    const bool isEditing = input.IsEditing();
    if (StartsEmpty && isEditing && !_wasEditing) input.SetText("");
    _wasEditing = isEditing;
    // Within the text it stands still, or the letters behind it would jump.
    const bool isAtEnd = input.Caret() == input.Text().size();
    const bool hasCaret = isEditing && (!isAtEnd || std::fmod(Engine().clock->RealTime(), 1.0) < 0.6);
    auto& label = *Object().Get<Label>();
    std::string shown = input.Text();
    if (hasCaret) shown.insert(input.Caret(), "|");
    if (label.Text() != shown) label.SetText(std::move(shown));
}

}  // namespace vantrel
