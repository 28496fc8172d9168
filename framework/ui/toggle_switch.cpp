/*
 * Shows one of two buttons for the state; a tap on either flips it, and Apply updates both before
 * it tells the listeners.
 */
#include "framework/ui/toggle_switch.h"

namespace vantrel {

void ToggleSwitch::OnEnable() {
    for (const auto& button : {_isOnGO, _isOffGO}) {
        if (button) _clicks.push_back(button->AddListener([this] { SetIsOn(!_isOn); }));
    }
    // Brings the buttons in line with the stored state silently.
    Apply(_isOn, false);
}

void ToggleSwitch::Apply(bool isOn, bool tells) {
    _isOn = isOn;
    if (_isOnGO) _isOnGO->Object().SetActive(isOn);
    if (_isOffGO) _isOffGO->Object().SetActive(!isOn);
    if (tells) OnValueChanged.Raise(isOn);
}

void ToggleSwitch::SetToggleText(const std::string& text) {
    for (const auto& button : {_isOnGO, _isOffGO}) {
        if (button) button->SetButtonText(text);
    }
}

}  // namespace vantrel
