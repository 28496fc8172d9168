#pragma once

#include "engine/base/event.h"
#include "engine/input/pointer_handler.h"
#include "engine/input/wheel_handler.h"
#include "engine/scene/links.h"

namespace vantrel {

/// What happens at the content's ends: nothing, it can be pulled beyond them and comes back, or it stops.
enum class ScrollMovement : uint8_t { Free, Elastic, Clamped };
BOOST_DESCRIBE_ENUM(ScrollMovement, Free, Elastic, Clamped)

/// Lets a finger move its content behind a viewport, with a little swing after it lets go.
///
/// The content is a child of the viewport, which is the area itself unless the view names another object.
/// Content that needs less room than there is rests where its pivot says: at the top for a list with its
/// pivot there.
class ScrollArea : public Component, public IDragHandler, public IWheelHandler {
public:
    /// How far it is scrolled: 0 shows the content's left or lower end, 1 the right or upper one; beyond that
    /// it is pulled too far.
    Vec2 NormalizedPosition() const;
    void SetNormalizedPosition(Vec2 position);
    /// Raised once a frame while the content moves, for whatever reason.
    Event<Vec2> OnValueChanged;

    /// The speed of the content, in its units a second.
    Vec2 Velocity() const { return -_velocity; }
    virtual void StopMovement() {
        _velocity = {};
        _wheelWay = 0;
    }
    bool Dragging() const { return _isDragging; }
    bool IsVertical() const { return _vertical; }
    /// How far the content is pulled beyond its ends: above 0 at the right and the upper one.
    Vec2 PulledBeyond() const;
    /// Lets the content rest so far beyond its lower and its upper end, to make room for what shows there.
    void SetRoomBeyond(float below, float above) {
        _roomBelow = below;
        _roomAbove = above;
    }
    void SetMovement(ScrollMovement movement) { _movement = movement; }

    SceneObject* Content() const { return _content.Get(); }
    void SetContent(SceneObject& content) { _content = content; }
    SceneObject& Viewport() const { return _viewport ? *_viewport : Object(); }

    void OnCreate() override;
    void OnLateUpdate() override;
    void OnDisable() override;
    bool WantsDrag(Vec2 way) const override;
    bool IsRolling() const override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
    /// Moves up and down only.
    bool OnWheel(float steps) override;

private:
    Vec2 Offset() const;
    Box Range() const;
    Box RestingRange() const;
    void MoveTo(Vec2 offset);
    void Swing(float seconds);
    void FollowWheel(float seconds);

    Ref<SceneObject> _content, _viewport;
    bool _horizontal = false, _vertical = true;
    ScrollMovement _movement = ScrollMovement::Elastic;
    bool _inertia = true;
    float _deceleration = 0.13f;  ///< share of the speed left after a second

    // How fast the content moves, and how far its lower left corner lies beyond that of the viewport.
    Vec2 _velocity, _lastOffset;
    float _wheelWay = 0;  ///< still to go
    Vec2 _pressedAt, _pressedOffset;
    Vec2 _reported;
    bool _isDragging = false;
    float _roomBelow = 0, _roomAbove = 0;

public:
    static constexpr FieldNote fieldNotes[] = {{"_viewport", MayBeUnset}};

private:
    BOOST_DESCRIBE_CLASS(ScrollArea, (Component), (), (),
                         (_content, _viewport, _horizontal, _vertical, _movement, _inertia, _deceleration))
};

/// Where the content of a list must go, in the list's own space, for the target to lie at the list's place.
Vec2 GetRelativeContentPosition(const ScrollArea& scroll, const SceneObject& target);

}  // namespace vantrel
