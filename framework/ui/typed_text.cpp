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
    auto& label = *Object().Get<Label>();
    label.SetText(input.Text());
    label.SetWriting({.caret = input.Caret(),
                      .hasCaret = isEditing && std::fmod(Engine().clock->RealTime(), 1.0) < 0.6,
                      .hasSelection = input.HasSelection()});
}

}  // namespace vantrel
