#pragma once

#include <string>

#include "engine/base/event.h"
#include "engine/input/pointer_handler.h"
#include "engine/scene/links.h"

namespace vantrel {

/// The base of everything that is pressed.
class Selectable : public Component, public IPressHandler {
public:
    /// Its own flag; groups above can forbid it too.
    bool Interactable() const { return _interactable; }
    void SetInteractable(bool interactable);
    bool IsInteractable() const;
    bool IsPressed() const { return _isPressed; }
    bool IsPointerInside() const { return _isInside; }

    /// What it is drawn with takes the touches.
    void OnCreate() override;
    void OnPointerEnter(const PointerEvent&) override;
    void OnPointerExit(const PointerEvent&) override;
    void OnPointerDown(const PointerEvent&) override;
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

/// Calls back when it is clicked.
class Button : public Selectable {
public:
    Subscription AddListener(std::function<void()> onClick) { return _onClick.Add(std::move(onClick)); }
    void RemoveAllListeners() { _onClick.Clear(); }
    void OnPointerClick(const PointerEvent& event) override;

private:
    Event<> _onClick;

    BOOST_DESCRIBE_CLASS(Button, (Selectable), (), (), ())
};

/// On or off.
class Toggle : public Selectable {
public:
    bool IsOn() const { return _isOn; }
    void SetOn(bool isOn);
    /// Without telling anyone.
    void SetOnSilently(bool isOn);
    Event<bool> OnValueChanged;

    void OnCreate() override;
    void OnPointerClick(const PointerEvent& event) override;

private:
    void ShowState();

    bool _isOn = false;
    Ref<SceneObject> _onGraphic, _offGraphic;

    static constexpr FieldNote fieldNotes[] = {{"_onGraphic", MayBeUnset}, {"_offGraphic", MayBeUnset}};
    BOOST_DESCRIBE_CLASS(Toggle, (Selectable), (), (), (_isOn, _onGraphic, _offGraphic))
};

/// A value between two others, shown by how far its filling reaches and moved by its handle.
class Slider : public Selectable, public IDragHandler {
public:
    float Value() const { return _value; }
    void SetValue(float value);
    void SetRange(float minimum, float maximum);
    Event<float> OnValueChanged;

    void OnCreate() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;

private:
    void ShowValue();
    void Follow(Vec2 world);

    float _minimum = 0, _maximum = 1, _value = 0;
    Ref<SceneObject> _fill, _handle;

    static constexpr FieldNote fieldNotes[] = {{"_fill", MayBeUnset}, {"_handle", MayBeUnset}};
    BOOST_DESCRIBE_CLASS(Slider, (Selectable), (), (), (_minimum, _maximum, _value, _fill, _handle))
};

}  // namespace vantrel
