#include "engine/ui/toggle.h"

namespace vantrel {

void Toggle::OnCreate() {
    Selectable::OnCreate();
    ShowState();
}

void Toggle::OnPointerClick(const PointerEvent&) {
    if (IsInteractable()) SetOn(!_isOn);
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

}  // namespace vantrel
