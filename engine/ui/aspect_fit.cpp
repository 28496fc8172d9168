/*
 * Sizes the object from its parent's rectangle at each layout.
 */
#include "engine/ui/aspect_fit.h"

#include "engine/scene/scene_object.h"

namespace vantrel {

void AspectFit::OnLayout() {
    const SceneObject* parent = Object().Parent();
    if (!Object().Rect() || !parent || !parent->Rect() || _aspect <= 0) return;
    const Vec2 room = parent->Rect()->Size();
    // A square room of 100 with aspect 2 gives 100 by 50 inside and 200 by 100 around.
    const bool takesWidth = (room.x < room.y * _aspect) == (_mode == AspectMode::Inside);
    const Vec2 size = takesWidth ? Vec2{room.x, room.x / _aspect} : Vec2{room.y * _aspect, room.y};
    if (Object().Rect()->Size() != size) Object().Rect()->SetSize(size);
}

}  // namespace vantrel
