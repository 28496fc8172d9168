#include "engine/ui/selectable.h"

#include <algorithm>

#include "engine/render/draw_groups.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/image.h"

namespace vantrel {

void Selectable::OnCreate() {
    if (auto* drawable = Object().Get<Drawable>()) drawable->SetTakesTouches(true);
}

bool Selectable::IsInteractable() const {
    if (!_interactable || !IsActive()) return false;
    for (const SceneObject* object = &Object(); object; object = object->Parent()) {
        const auto* group = object->Get<CanvasGroup>();
        if (group && !group->IsInteractable()) return false;
        if (group && group->IgnoresParentGroups()) break;
    }
    return true;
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

void Button::OnPointerClick(const PointerEvent& event) {
    if (event.button == 0 && IsInteractable()) _onClick.Raise();
}

void Toggle::OnCreate() {
    Selectable::OnCreate();
    ShowState();
}

void Toggle::OnPointerClick(const PointerEvent& event) {
    if (event.button == 0 && IsInteractable()) SetOn(!_isOn);
}

void Toggle::SetOn(bool isOn) {
    if (isOn == _isOn) return;
    SetOnSilently(isOn);
    OnValueChanged.Raise(isOn);
}

void Toggle::SetOnSilently(bool isOn) {
    _isOn = isOn;
    ShowState();
}

void Toggle::ShowState() {
    if (_onGraphic) _onGraphic->SetActive(_isOn);
    if (_offGraphic) _offGraphic->SetActive(!_isOn);
}

void Slider::OnCreate() {
    Selectable::OnCreate();
    ShowValue();
}

void Slider::SetValue(float value) {
    value = std::clamp(value, _minimum, std::max(_maximum, _minimum));
    if (value == _value) return;
    _value = value;
    ShowValue();
    OnValueChanged.Raise(value);
}

void Slider::SetRange(float minimum, float maximum) {
    _minimum = minimum;
    _maximum = maximum;
    _value = std::clamp(_value, minimum, std::max(maximum, minimum));
    ShowValue();
}

void Slider::ShowValue() {
    const float share = _maximum > _minimum ? (_value - _minimum) / (_maximum - _minimum) : 0;
    if (_fill) {
        if (auto* image = _fill->Get<Image>()) image->SetFillAmount(share);
    }
    if (_handle && _handle->Rect()) _handle->Rect()->SetAnchors({share, 0.5f}, {share, 0.5f});
}

void Slider::Follow(Vec2 world) {
    if (!IsInteractable() || !Object().Rect()) return;
    const Box box = Object().Rect()->LocalBox();
    SetValue(Lerp(_minimum, _maximum, (Object().ToLocal(world).x - box.min.x) / std::max(box.Size().x, 1.0f)));
}

void Slider::OnPointerDown(const PointerEvent& event) {
    Selectable::OnPointerDown(event);
    Follow(event.world);
}

void Slider::OnDrag(const PointerEvent& event) { Follow(event.world); }

}  // namespace vantrel
