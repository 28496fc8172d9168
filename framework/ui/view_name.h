#pragma once

#include <string>

namespace vantrel {

class SceneObject;

/// What an open popup is called in the scene: by its number too, since several may have the same view.
std::string PopupNameOf(int id, const SceneObject& popup);

/// As the view file calls it, without what a popup or a copy adds.
std::string ViewNameOf(const SceneObject& top);

}  // namespace vantrel
