#include "framework/ui/extended_button.h"

#include "framework/core/running_services.h"
#include "framework/platform/sound_service.h"

namespace vantrel {

void ExtendedButton::OnCreate() {
    Button::OnCreate();
    _graphicScaleGovernor.Init(_viewTarget ? *_viewTarget : Object());
    if (!ButtonText) ButtonText = Object().GetBelow<Label>();
    if (!UseCustomSettings) {
        HoverScale = {1.1f, 1.1f}, PunchScale = {-0.2f, -0.2f};
        HoverEase = Ease::OutSine;
        HoverEffectDuration = PunchEffectDuration = 0.2f;
    }
}

void ExtendedButton::SetButtonText(const std::string& text) {
    if (ButtonText) ButtonText->SetText(text);
}

void ExtendedButton::OnPointerDown(const PointerEvent& event) {
    const bool isInteractable = IsInteractable();
    Button::OnPointerDown(event);
    if (!isInteractable) return;
    OnPressed.Raise(*this);
    OnPointerDownEvent.Raise();
    if (!_enableSound) return;
    if (SoundService* sound = RunningServices::Find<SoundService>()) {
        sound->LoadAndPlaySound(_clickSound.empty() ? sound->DefaultButtonClickSound() : _clickSound);
    }
}

void ExtendedButton::OnPointerClick(const PointerEvent& event) {
    const bool wasInteractable = IsInteractable();
    const Ref self = this;  // a listener may destroy the button
    Button::OnPointerClick(event);
    if (!wasInteractable || !self) return;
    if (IsActive()) _graphicScaleGovernor.StartPunchScale(PunchScale, PunchEffectDuration);
    if (_deactivateOnClick) RemoveAllListeners();
}

void ExtendedButton::OnPointerEnter(const PointerEvent& event) {
    Button::OnPointerEnter(event);
    if (!IsInteractable()) return;
    _hasPointerFocused = true;
    ScaleForHover();
}

void ExtendedButton::OnPointerExit(const PointerEvent& event) {
    Button::OnPointerExit(event);
    OnPointerUnfocused();
}

void ExtendedButton::OnPointerUnfocused() {
    if (!std::exchange(_hasPointerFocused, false)) return;
    ScaleForHover();
}

void ExtendedButton::ScaleForHover() {
    const bool isLarge = _hasPointerFocused && _graphicScaleGovernor.IsEnabledHoverScale();
    _graphicScaleGovernor.StartHoverScale(isLarge ? HoverScale : Vec2{1, 1}, HoverEase, HoverEffectDuration);
}

void ExtendedButton::EnableHoverScale(bool enable) {
    _graphicScaleGovernor.EnableHoverScale(enable);
    if (_hasPointerFocused) ScaleForHover();
}

void ExtendedButton::OnStateChanged() {
    if (!IsInteractable()) OnPointerUnfocused();
}

void ExtendedButton::OnDisable() {
    _hasPointerFocused = false;
    Button::OnDisable();
    _graphicScaleGovernor.SetInitialScale();
}

}  // namespace vantrel
