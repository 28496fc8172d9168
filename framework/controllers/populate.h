#pragma once

#include <vector>

#include "engine/scene/scene_object.h"
#include "framework/controllers/base_controller.h"

namespace vantrel {

/// A copy of the view in the container for each item, and a child of `parent` over it, which is made from the
/// item.
template <class T, class TView, class TItems>
std::vector<T*> Populate(BaseController& parent, const TView& example, SceneObject& container,
                         const TItems& items) {
    std::vector<T*> children;
    for (const auto& item : items) {
        SceneObject& copy = example.Object().Copy(&container);
        T& child = parent.Create<T>(item);
        child.Initialize(*copy.template Get<TView>(), true);
        copy.SetActive(true);
        children.push_back(&child);
    }
    return children;
}

}  // namespace vantrel
