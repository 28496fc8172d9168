#pragma once

#include "engine/scene/scene_object.h"

namespace vantrel {

/// Destroys all that is below it.
inline void Clear(SceneObject& container) {
    while (!container.Children().empty()) container.Children().back()->Destroy();
}

}  // namespace vantrel
