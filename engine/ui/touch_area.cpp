#include "engine/ui/touch_area.h"

#include "engine/scene/scene_object.h"

namespace vantrel {

void TouchArea::MakeTouchable(SceneObject& object) {
    if (auto* drawable = object.Get<Drawable>()) {
        drawable->SetTakesTouches(true);
    } else {
        object.Add<TouchArea>();
    }
}

Box TouchArea::LocalBounds() const {
    if (_size == Vec2{} && Object().Rect()) return Object().Rect()->LocalBox();
    return {_center - _size * 0.5f, _center + _size * 0.5f};
}

}  // namespace vantrel
