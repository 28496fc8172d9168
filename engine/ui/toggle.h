#pragma once

#include "engine/base/event.h"
#include "engine/scene/links.h"
#include "engine/ui/selectable.h"

namespace vantrel {

/// On or off. It shows one object for each, where there are any.
class Toggle : public Selectable {
public:
    bool IsOn() const { return _isOn; }
    void SetOn(bool isOn);
    /// Switches it without telling anyone.
    void SetOnSilently(bool isOn);
    Event<bool> OnValueChanged;

    void OnCreate() override;
    void OnPointerClick(const PointerEvent& event) override;

private:
    void ShowState();

    bool _isOn = false;
    Ref<SceneObject> _onGraphic, _offGraphic;

public:
    static constexpr FieldNote fieldNotes[] = {{"_onGraphic", MayBeUnset}, {"_offGraphic", MayBeUnset}};

private:
    BOOST_DESCRIBE_CLASS(Toggle, (Selectable), (), (), (_isOn, _onGraphic, _offGraphic))
};

}  // namespace vantrel
