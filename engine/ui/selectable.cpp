#include "engine/ui/selectable.h"

#include "engine/render/draw_groups.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/touch_area.h"

namespace vantrel {

void Selectable::OnCreate() { TouchArea::MakeTouchable(Object()); }

bool Selectable::IsInteractable() const {
    return _interactable && IsActive() && CanvasGroup::LetsInteract(Object());
}

SelectableState Selectable::State() const {
    if (!IsInteractable()) return SelectableState::Disabled;
    return _isPressed && _isInside ? SelectableState::Pressed : SelectableState::Normal;
}

void Selectable::SetInteractable(bool interactable) {
    if (interactable == _interactable) return;
    _interactable = interactable;
    OnStateChanged();
}

void Selectable::OnPointerEnter(const PointerEvent&) {
    _isInside = true;
    OnStateChanged();
}

void Selectable::OnPointerExit(const PointerEvent&) {
    _isInside = false;
    OnStateChanged();
}

void Selectable::OnPointerDown(const PointerEvent&) {
    _isPressed = IsInteractable();
    OnStateChanged();
}

void Selectable::OnPointerUp(const PointerEvent&) {
    _isPressed = false;
    OnStateChanged();
}

void Selectable::OnDisable() {
    _isPressed = _isInside = false;
    OnStateChanged();
}

}  // namespace vantrel
