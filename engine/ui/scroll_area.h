#pragma once

#include "engine/base/event.h"
#include "engine/input/pointer_handler.h"
#include "engine/scene/links.h"

namespace vantrel {

/// Lets a finger move its content within its rectangle, with a little swing after it lets go.
class ScrollArea : public Component, public IDragHandler {
public:
    /// 0 shows the content's left or lower end, 1 the right or upper one.
    Vec2 NormalizedPosition() const;
    void SetNormalizedPosition(Vec2 position);
    void StopMovement() { _velocity = {}; }
    SceneObject* Content() const { return _content.Get(); }
    Event<Vec2> OnValueChanged;

    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
    void OnLateUpdate() override;

private:
    Vec2 Hidden() const;
    void MoveTo(Vec2 offset);

    Ref<SceneObject> _content;
    bool _horizontal = false, _vertical = true;
    bool _elastic = true;         ///< may be pulled beyond its end, and comes back
    float _deceleration = 0.13f;  ///< share of the speed left after a second

    Vec2 _velocity;
    bool _isDragging = false;

    BOOST_DESCRIBE_CLASS(ScrollArea, (Component), (), (), (_content, _horizontal, _vertical, _elastic, _deceleration))
};

}  // namespace vantrel
