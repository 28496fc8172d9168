#pragma once

#include "engine/base/event.h"
#include "engine/scene/links.h"
#include "engine/ui/selectable.h"

namespace vantrel {

/// A value between two others, shown by how far its filling reaches and moved by its handle.
class Slider : public Selectable, public IDragHandler {
public:
    float Value() const { return _value; }
    void SetValue(float value);
    /// Sets the range. The value is brought into it, without an event.
    void SetRange(float minimum, float maximum);
    float Maximum() const { return _maximum; }
    Event<float> OnValueChanged;

    void OnCreate() override;
    void OnPointerDown(const PointerEvent& event) override;
    /// Leaves drags up and down to the list that it may stand in.
    bool WantsDrag(Vec2 way) const override;
    void OnDrag(const PointerEvent& event) override;

private:
    void ShowValue();
    void Follow(const PointerEvent& event);

    float _minimum = 0, _maximum = 1, _value = 0;
    Ref<SceneObject> _fill, _handle;

public:
    static constexpr FieldNote fieldNotes[] = {{"_fill", MayBeUnset}, {"_handle", MayBeUnset}};

private:
    BOOST_DESCRIBE_CLASS(Slider, (Selectable), (), (), (_minimum, _maximum, _value, _fill, _handle))
};

}  // namespace vantrel
