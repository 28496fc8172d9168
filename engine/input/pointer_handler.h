#pragma once

#include "engine/base/math.h"

namespace vantrel {

struct PointerEvent {
    Vec2 world;
    Vec2 delta;      ///< since the last event
    int button = 0;  ///< 0 is the primary one, and every finger
};

/// A component that can be pressed. The press goes to what was touched, or to the nearest object above it that has one.
class IPressHandler {
public:
    virtual ~IPressHandler() = default;
    virtual void OnPointerEnter(const PointerEvent&) {}
    virtual void OnPointerExit(const PointerEvent&) {}
    virtual void OnPointerDown(const PointerEvent&) {}
    virtual void OnPointerUp(const PointerEvent&) {}
    /// Down and up on the same object, without a drag between.
    virtual void OnPointerClick(const PointerEvent&) {}
};

/// A component that can be dragged. Once a drag has begun, the press under the finger is no click any more.
class IDragHandler {
public:
    virtual ~IDragHandler() = default;
    virtual void OnBeginDrag(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent&) {}
    virtual void OnEndDrag(const PointerEvent&) {}
};

}  // namespace vantrel
