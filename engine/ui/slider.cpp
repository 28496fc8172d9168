#include "engine/ui/slider.h"

#include <algorithm>

#include "engine/ui/image.h"

namespace vantrel {

void Slider::OnCreate() {
    Selectable::OnCreate();
    SetRange(_minimum, _maximum);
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

void Slider::Follow(const PointerEvent& event) {
    if (!IsInteractable() || !Object().Rect()) return;
    const Box box = Object().Rect()->LocalBox();
    SetValue(Lerp(_minimum, _maximum,
                  (Object().ToLocal(event.world).x - box.min.x) / std::max(box.Size().x, 1.0f)));
}

void Slider::OnPointerDown(const PointerEvent& event) {
    Selectable::OnPointerDown(event);
    Follow(event);
}

bool Slider::WantsDrag(Vec2 way) const { return std::abs(way.x) >= std::abs(way.y); }

void Slider::OnDrag(const PointerEvent& event) { Follow(event); }

}  // namespace vantrel
