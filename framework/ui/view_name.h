#pragma once

#include <string>

namespace vantrel {

class SceneObject;

/// The name of an open popup in the scene. Its number is a part of it, since several may have the same view.
std::string PopupNameOf(int id, const SceneObject& popup);

/// The name of the view file, without what a popup or a copy adds.
std::string ViewNameOf(const SceneObject& top);

}  // namespace vantrel
