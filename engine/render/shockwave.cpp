#include "engine/render/shockwave.h"

#include "engine/render/draw_list.h"
#include "engine/scene/scene_object.h"

namespace vantrel {

void ShockwaveEffect::Draw(DrawList& list, Color color) {
    list.Bend({Object().WorldPosition().XY(), _radius * Object().WorldScale().x, _strength * color.a});
}

}  // namespace vantrel
