#pragma once

#include "engine/input/pointer_handler.h"
#include "engine/scene/component.h"

namespace vantrel {

enum class SelectableState : uint8_t { Normal, Pressed, Disabled };

/// The base of everything that is pressed.
class Selectable : public Component, public IPressHandler {
public:
    /// Its own flag; being enabled is another one, and groups above can forbid it too.
    bool Interactable() const { return _interactable; }
    void SetInteractable(bool interactable);
    /// All of them together.
    bool IsInteractable() const;
    SelectableState State() const;
    bool IsPressed() const { return _isPressed; }
    bool IsPointerInside() const { return _isInside; }

    /// What it is drawn with takes the touches.
    void OnCreate() override;
    void OnPointerEnter(const PointerEvent&) override;
    void OnPointerExit(const PointerEvent&) override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent&) override;
    void OnDisable() override;

protected:
    /// It was pressed, left, switched on or off: time to look different.
    virtual void OnStateChanged() {}

private:
    bool _interactable = true;
    bool _isPressed = false, _isInside = false;

    BOOST_DESCRIBE_CLASS(Selectable, (Component), (), (), (_interactable))
};

}  // namespace vantrel
