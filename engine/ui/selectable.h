#pragma once

#include "engine/input/pointer_handler.h"
#include "engine/scene/component.h"

namespace vantrel {

enum class SelectableState : uint8_t { Normal, Pressed, Disabled };

/// The base of everything that is pressed.
class Selectable : public Component, public IPressHandler {
public:
    /// This element's own switch. `IsInteractable` also asks whether it is enabled, and the groups above it.
    bool Interactable() const { return _interactable; }
    void SetInteractable(bool interactable);
    /// Whether it can be pressed, by all of these together.
    bool IsInteractable() const;
    SelectableState State() const;
    bool IsPressed() const { return _isPressed; }

    /// Lets touches be taken by what the object is drawn with.
    void OnCreate() override;
    void OnPointerEnter(const PointerEvent&) override;
    void OnPointerExit(const PointerEvent&) override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent&) override;
    void OnDisable() override;

protected:
    /// Called when it was pressed, left, switched on or off: time to look different.
    virtual void OnStateChanged() {}

private:
    bool _interactable = true;
    bool _isPressed = false, _isInside = false;

    BOOST_DESCRIBE_CLASS(Selectable, (Component), (), (), (_interactable))
};

}  // namespace vantrel
