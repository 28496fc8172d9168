#pragma once

#include "engine/base/math.h"

namespace vantrel {

struct PointerEvent {
    Vec2 world;
    Vec2 delta;      ///< since the last event
    int button = 0;  ///< 0 is the primary one, and every finger
};

/// A component that can be pressed. The press goes to what was touched, or to the nearest object above it
/// that has one.
class IPressHandler {
public:
    virtual ~IPressHandler() = default;
    /// Whether it can be pressed with that button. Usually only with the first one, since a press by mistake
    /// can cost something.
    virtual bool WantsButton(int button) const { return button == 0; }
    virtual void OnPointerEnter(const PointerEvent&) {}
    virtual void OnPointerExit(const PointerEvent&) {}
    virtual void OnPointerDown(const PointerEvent&) {}
    /// Called when the press has ended, also because a drag has begun.
    virtual void OnPointerUp(const PointerEvent&) {}
    /// Called when the pointer went down and up on the same object, without a drag between.
    virtual void OnPointerClick(const PointerEvent&) {}
};

/// A component of what fills the screen behind something else, such as the shade around a popup. It can be
/// pressed, but nobody aims at it.
class IBackdrop {
public:
    virtual ~IBackdrop() = default;
};

/// A component that can be dragged. A drag goes to the nearest object from the touched one upwards that wants
/// it; from then on the press under the finger is no click any more.
class IDragHandler {
public:
    virtual ~IDragHandler() = default;
    /// Whether it takes a drag that goes this way: from the press to where the pointer is now. A list that
    /// only runs up and down leaves the other drags to the pages around it.
    virtual bool WantsDrag(Vec2 way) const { return way != Vec2{}; }
    /// Whether it still moves fast from the last drag. A finger that comes down then takes hold of it at
    /// once, and presses nothing.
    virtual bool IsRolling() const { return false; }
    virtual void OnBeginDrag(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent&) {}
    virtual void OnEndDrag(const PointerEvent&) {}
};

/// A component that can keep touches away from its object and all below it. They then reach what lies behind,
/// or nothing.
class ITouchFilter {
public:
    virtual ~ITouchFilter() = default;
    virtual bool LetsTouch(Vec2 world) const = 0;
    /// Whether touches end here without any effect: for a popup on its way out, or a price that is too new.
    virtual bool IsDeaf() const { return false; }
};

}  // namespace vantrel
