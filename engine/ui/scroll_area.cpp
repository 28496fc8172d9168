#include "engine/ui/scroll_area.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/scene/scene.h"

namespace vantrel {

Vec2 ScrollArea::Hidden() const {
    const Vec2 hidden = _content->Rect()->Size() * _content->LocalScale() - Object().Rect()->Size();
    return {std::max(hidden.x, 0.0f), std::max(hidden.y, 0.0f)};
}

/// How far the content's lower left corner lies beyond that of the area: 0 at the left or lower end.
static Vec2 OffsetOf(const SceneObject& content, const SceneObject& area) {
    const Box own = content.Rect()->LocalBox();
    return area.Rect()->LocalBox().min - (content.LocalPosition().XY() + own.min * content.LocalScale());
}

Vec2 ScrollArea::NormalizedPosition() const {
    if (!_content) return {};
    const Vec2 hidden = Hidden(), offset = OffsetOf(*_content, Object());
    return {hidden.x > 0 ? offset.x / hidden.x : 0, hidden.y > 0 ? offset.y / hidden.y : 0};
}

void ScrollArea::MoveTo(Vec2 offset) {
    const Vec2 move = OffsetOf(*_content, Object()) - offset;
    if (std::abs(move.x) < 0.001f && std::abs(move.y) < 0.001f) return;
    const Vec3 place = _content->LocalPosition();
    _content->SetLocalPosition({place.x + move.x, place.y + move.y, place.z});
    OnValueChanged.Raise(NormalizedPosition());
}

void ScrollArea::SetNormalizedPosition(Vec2 position) {
    if (!_content) return;
    _velocity = {};
    const Vec2 now = OffsetOf(*_content, Object()), wanted = Hidden() * position;
    MoveTo({_horizontal ? wanted.x : now.x, _vertical ? wanted.y : now.y});
}

void ScrollArea::OnBeginDrag(const PointerEvent&) {
    _isDragging = true;
    _velocity = {};
}

void ScrollArea::OnDrag(const PointerEvent& event) {
    if (!_content || !IsActive()) return;
    Vec2 delta = Object().World().Inverse().Direction(event.delta);
    if (!_horizontal) delta.x = 0;
    if (!_vertical) delta.y = 0;
    const Vec2 offset = OffsetOf(*_content, Object()) - delta, hidden = Hidden();
    const auto hold = [&](float value, float most) {
        if (value >= 0 && value <= most) return value;
        const float end = value < 0 ? 0 : most;
        return _elastic ? end + (value - end) * 0.5f : end;
    };
    MoveTo({_horizontal ? hold(offset.x, hidden.x) : offset.x, _vertical ? hold(offset.y, hidden.y) : offset.y});
    const float seconds = std::max(Engine().clock->UnscaledDelta(), 0.004f);
    _velocity = Lerp(_velocity, delta * (-1 / seconds), 0.5f);
}

void ScrollArea::OnEndDrag(const PointerEvent&) { _isDragging = false; }

void ScrollArea::OnLateUpdate() {
    if (_isDragging || !_content || !_content->Rect()) return;
    const float delta = Engine().clock->UnscaledDelta();
    const Vec2 hidden = Hidden();
    Vec2 offset = OffsetOf(*_content, Object());
    const auto settle = [&](float& place, float& speed, float most) {
        const float end = std::clamp(place, 0.0f, most);
        if (end != place) {
            place = std::abs(end - place) < 0.5f ? end : end + (place - end) * std::exp(-14 * delta);
            speed = 0;
        } else if (speed != 0) {
            speed *= std::pow(_deceleration, delta);
            place += speed * delta;
            if (std::abs(speed) < 10) speed = 0;
        }
    };
    if (_horizontal) settle(offset.x, _velocity.x, hidden.x);
    if (_vertical) settle(offset.y, _velocity.y, hidden.y);
    MoveTo(offset);
}

}  // namespace vantrel
