#pragma once

#include "framework/ui/base_view.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

/// A switch made of two buttons, of which one is there.
class ToggleSwitch : public BaseView {
public:
    Event<bool> OnValueChanged;

    bool IsOn() const { return _isOn; }
    /// Switches it. The listeners are told also when nothing changes.
    void SetIsOn(bool isOn) { Apply(isOn, _fireEvents); }
    void SetToggleText(const std::string& text);

    void OnEnable() override;
    void OnDisable() override { _clicks.clear(); }

private:
    void Apply(bool isOn, bool tells);

    Ref<ExtendedButton> _isOnGO, _isOffGO;
    bool _isOn = false, _fireEvents = true;
    Subscriptions _clicks;

    BOOST_DESCRIBE_CLASS(ToggleSwitch, (BaseView), (), (), (_isOnGO, _isOffGO, _isOn, _fireEvents))
};

}  // namespace vantrel
