#pragma once

#include <string>

#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "framework/ui/graphic_scale_governor.h"

namespace vantrel {

enum class AutomaticClose { Disabled = 0, Before = 1, After = 2 };
BOOST_DESCRIBE_ENUM(AutomaticClose, Disabled, Before, After)

/// The button of all screens: it clicks when it is pressed and gives way when it is released.
class ExtendedButton : public Button {
public:
    /// Raised by every press of any button that can be pressed.
    inline static Event<const ExtendedButton&> OnPressed;

    Event<> OnPointerDownEvent;

    bool SupportText() const { return static_cast<bool>(ButtonText); }
    void SetButtonText(const std::string& text);
    void EnableAnalytics(bool enable) { _emitAnalytics = enable; }
    bool EmitsAnalytics() const { return _emitAnalytics; }
    /// Lets it grow while the pointer is over it, or not.
    void EnableHoverScale(bool enable);

    void OnCreate() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnPointerEnter(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override;
    void OnDisable() override;

protected:
    void OnStateChanged() override;

    AutomaticClose _automaticClose = AutomaticClose::Disabled;

private:
    void OnPointerUnfocused();
    void ScaleForHover();

    Ref<Label> ButtonText;
    Ref<SceneObject> _viewTarget;  ///< what is scaled; without it the button itself
    bool _enableSound = true, _deactivateOnClick = false, _emitAnalytics = true;
    std::string _clickSound;  ///< in place of the sound of all buttons
    bool UseCustomSettings = false;
    Vec2 HoverScale{1.05f, 1.05f}, PunchScale{-0.2f, -0.2f};
    Ease HoverEase = Ease::OutSine;
    float HoverEffectDuration = 0.2f, PunchEffectDuration = 0.2f;
    GraphicScaleGovernor _graphicScaleGovernor;

    bool _hasPointerFocused = false;

public:
    static constexpr FieldNote fieldNotes[] = {{"ButtonText", MayBeUnset}, {"_viewTarget", MayBeUnset}};

private:
    BOOST_DESCRIBE_CLASS(ExtendedButton, (Button), (), (_automaticClose),
                         (ButtonText, _viewTarget, _enableSound, _deactivateOnClick, _emitAnalytics,
                          _clickSound, UseCustomSettings, HoverScale, HoverEase, HoverEffectDuration,
                          PunchScale, PunchEffectDuration, _graphicScaleGovernor))
};

}  // namespace vantrel
