/*
 * Scrolls content behind a viewport by moving the content object itself. The scroll position is
 * not stored but worked out from where the content stands, so other code may move it too. A drag
 * notes its start in OnBeginDrag, OnDrag places the content from there, and OnLateUpdate measures
 * the speed that Swing uses up after the release. In a frame OnLateUpdate follows the wheel first,
 * else the drag, else lets the content swing, and then tells listeners of a changed position.
 */
#include "engine/ui/scroll_area.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/render/draw_groups.h"
#include "engine/scene/scene.h"
#include "engine/ui/touch_area.h"

namespace vantrel {

namespace {

constexpr float Stiffness = 14;   ///< of the way back from beyond an end, per second
constexpr float WheelStep = 160;  ///< units
constexpr float Slow = 10;        ///< units a second that nobody sees any more
constexpr float Fast = 100;       ///< units a second at which nobody aims at anything

/// Beyond an end the content follows the finger less and less, and never by more than the viewport's length.
float Stretched(float pull, float length) { return pull * length / (std::abs(pull) + 2 * length); }
float Unstretched(float shown, float length) {
    return 2 * length * shown / std::max(length - std::abs(shown), 1.0f);
}

}  // namespace

void ScrollArea::OnCreate() {
    if (!Viewport().Get<RectMask>()) Viewport().Add<RectMask>();
    TouchArea::MakeTouchable(Object());
}

Vec2 ScrollArea::Offset() const {
    const Vec2 corner = _content->Rect()->LocalBox().min * _content->LocalScale();
    return Viewport().Rect()->LocalBox().min - (_content->LocalPosition().XY() + corner);
}

Box ScrollArea::Range() const {
    const RectTransform& content = *_content->Rect();
    // Content that fits gets a range of a single point. With 100 in a viewport of 400 and the
    // pivot at the top, hidden is -300 and both ends are -300 * 1, which brings the upper edges
    // together.
    const Vec2 hidden = content.Size() * _content->LocalScale() - Viewport().Rect()->Size();
    const auto low = [](float room, float pivot) { return room < 0 ? room * pivot : 0; };
    const Vec2 least{low(hidden.x, content.Pivot().x), low(hidden.y, content.Pivot().y)};
    return {least, {std::max(hidden.x, least.x), std::max(hidden.y, least.y)}};
}

Box ScrollArea::RestingRange() const {
    Box range = Range();
    range.min.y -= _roomBelow;
    range.max.y += _roomAbove;
    return range;
}

Vec2 ScrollArea::PulledBeyond() const {
    if (!_content) return {};
    const Box range = Range();
    const Vec2 offset = Offset();
    return {offset.x - std::clamp(offset.x, range.min.x, range.max.x),
            offset.y - std::clamp(offset.y, range.min.y, range.max.y)};
}

Vec2 ScrollArea::NormalizedPosition() const {
    if (!_content) return {};
    const Box range = Range();
    const Vec2 way = Offset() - range.min, whole = range.Size();
    return {whole.x > 0 ? way.x / whole.x : 0, whole.y > 0 ? way.y / whole.y : 0};
}

void ScrollArea::SetNormalizedPosition(Vec2 position) {
    if (!_content) return;
    StopMovement();
    const Box range = Range();
    MoveTo(range.min + range.Size() * position);
}

void ScrollArea::MoveTo(Vec2 offset) {
    // The content goes against the offset: from 800 to 200 it moves up by 600. An axis that does
    // not scroll keeps its place.
    const Vec2 move = Offset() - offset;
    const Vec3 place = _content->LocalPosition();
    _content->SetLocalPosition(
        {place.x + (_horizontal ? move.x : 0), place.y + (_vertical ? move.y : 0), place.z});
}

bool ScrollArea::WantsDrag(Vec2 way) const {
    if (_horizontal && _vertical) return true;
    return _horizontal ? std::abs(way.x) >= std::abs(way.y) : _vertical && std::abs(way.y) >= std::abs(way.x);
}

bool ScrollArea::IsRolling() const { return _velocity.Length() > Fast; }

void ScrollArea::OnBeginDrag(const PointerEvent& event) {
    if (!_content) return;
    StopMovement();
    _isDragging = true;
    _pressedAt = Viewport().ToLocal(event.world);
    const Vec2 offset = _lastOffset = Offset(), length = Viewport().Rect()->Size();
    const Box range = Range();
    // Elastic content may be caught beyond an end, where its place is already stretched. The pull
    // behind that place is worked out here because OnDrag stretches it again; without this the
    // content would jump.
    const auto pulled = [this](float place, float low, float high, float room) {
        const float end = std::clamp(place, low, high);
        return _movement == ScrollMovement::Elastic ? end + Unstretched(place - end, room) : place;
    };
    _pressedOffset = {pulled(offset.x, range.min.x, range.max.x, length.x),
                      pulled(offset.y, range.min.y, range.max.y, length.y)};
}

void ScrollArea::OnDrag(const PointerEvent& event) {
    if (!_isDragging || !_content) return;
    const Vec2 wanted = _pressedOffset - (Viewport().ToLocal(event.world) - _pressedAt);
    const Vec2 length = Viewport().Rect()->Size();
    const Box range = Range();
    const auto held = [this](float place, float low, float high, float room) {
        const float end = std::clamp(place, low, high);
        if (_movement == ScrollMovement::Free) return place;
        return _movement == ScrollMovement::Elastic ? end + Stretched(place - end, room) : end;
    };
    MoveTo({held(wanted.x, range.min.x, range.max.x, length.x),
            held(wanted.y, range.min.y, range.max.y, length.y)});
}

void ScrollArea::OnEndDrag(const PointerEvent&) {
    _isDragging = false;
    // With inertia, the speed measured during the drag stays for Swing to use up.
    if (!_inertia) _velocity = {};
}

bool ScrollArea::OnWheel(float steps) {
    if (!_vertical || _isDragging || !_content) return false;
    const Box range = Range();
    const float offset = Offset().y,
                wanted = std::clamp(offset + _wheelWay + steps * WheelStep, range.min.y, range.max.y);
    if (std::abs(wanted - offset) < 1) return false;
    // StopMovement clears the way still to go, so the new way, which includes the old rest, is set
    // afterwards.
    StopMovement();
    _wheelWay = wanted - offset;
    return true;
}

void ScrollArea::FollowWheel(float seconds) {
    // Takes a share of the rest by time, about a fifth in a sixtieth of a second. The last unit is
    // taken whole, so that the way gets to exactly 0 and OnLateUpdate can turn to Swing again.
    const float step = std::abs(_wheelWay) < 1 ? _wheelWay : _wheelWay * (1 - std::exp(-Stiffness * seconds));
    _wheelWay -= step;
    MoveTo(Offset() + Vec2{0, step});
}

void ScrollArea::OnDisable() {
    _isDragging = false;
    StopMovement();
}

void ScrollArea::Swing(float seconds) {
    const Box range = RestingRange();
    Vec2 offset = Offset();
    const auto swing = [&](float& place, float& speed, float low, float high) {
        const float end = _movement == ScrollMovement::Free ? place : std::clamp(place, low, high);
        if (float beyond = place - end; beyond != 0) {
            // A spring that swings back once, without passing the end.
            const float pull = speed + Stiffness * beyond, left = std::exp(-Stiffness * seconds);
            // This is the exact solution for the time passed, not a step by step sum, so the frame
            // rate does not change it: 100 beyond at rest becomes (100 + 1400 * 0.1) * exp(-1.4),
            // about 59, after a tenth of a second.
            beyond = (beyond + pull * seconds) * left;
            speed = (speed - pull * Stiffness * seconds) * left;
            const bool isThere =
                _movement == ScrollMovement::Clamped || (std::abs(beyond) < 0.5f && std::abs(speed) < Slow);
            place = isThere ? end : end + beyond;
            if (isThere) speed = 0;
        } else if (speed != 0) {
            // As a power of the time, the speed falls alike at high and low frame rates: with
            // 0.13, 1000 units a second become 130 after one second.
            speed *= std::pow(_deceleration, seconds);
            place += speed * seconds;
            if (std::abs(speed) < Slow) speed = 0;
        }
    };
    if (_horizontal) swing(offset.x, _velocity.x, range.min.x, range.max.x);
    if (_vertical) swing(offset.y, _velocity.y, range.min.y, range.max.y);
    if (offset != Offset()) MoveTo(offset);
}

void ScrollArea::OnLateUpdate() {
    if (!_content || !_content->Rect() || !Viewport().Rect()) return;
    const float seconds = Engine().clock->Delta();
    if (_wheelWay != 0) {
        FollowWheel(seconds);
    } else if (!_isDragging) {
        Swing(seconds);
    } else if (seconds > 0) {
        const Vec2 offset = Offset();
        // Smoothed, by a sixth of the difference at a sixtieth of a second, so that the last move
        // of the finger does not decide the speed alone. The branch needs time to have passed
        // because it divides by it.
        _velocity = Lerp(_velocity, (offset - _lastOffset) / seconds, std::min(10 * seconds, 1.0f));
        _lastOffset = offset;
    }
    // Read after this frame's step, so that moves made by other code are told as well, in the same
    // single event.
    const Vec2 position = NormalizedPosition();
    if (position == _reported) return;
    _reported = position;
    OnValueChanged.Raise(position);
}

Vec2 GetRelativeContentPosition(const ScrollArea& scroll, const SceneObject& target) {
    if (!scroll.Content()) return {};
    const auto place = [&](const SceneObject& object) {
        return scroll.Object().ToLocal(object.WorldPosition().XY());
    };
    return place(*scroll.Content()) - place(target);
}

}  // namespace vantrel
