#pragma once

#include <array>
#include <string>
#include <string_view>

namespace vantrel {

class SceneObject;

/// The numbers of one value in a clip: a place has two, a colour four.
using ClipValue = std::array<float, 4>;

/// Something that clips can move.
struct ClipProperty {
    int count;  ///< of the numbers that it uses; 0 for a text
    ClipValue (*get)(SceneObject&);
    void (*set)(SceneObject&, const ClipValue&);
    void (*setText)(SceneObject&, std::string_view) = nullptr;
};

/// Makes a property known that clips can move, for components that have more of them. Must happen before the
/// first clip that names it is read.
void AddClipProperty(std::string name, const ClipProperty& property);
/// The property of that name, none for an unknown one.
const ClipProperty* FindClipProperty(std::string_view name);

}  // namespace vantrel
