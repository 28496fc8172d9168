#pragma once

#include <ranges>
#include <vector>

#include "engine/scene/scene_object.h"
#include "framework/controllers/base_controller.h"

namespace vantrel {

/// Makes a copy of the view in the container for each item, and a child of `parent` over it, which is made
/// from the item.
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

/// Does the same with a child that shows the first item already.
template <class T, class TItems>
std::vector<T*> Populate(BaseController& parent, T& first, SceneObject& container, const TItems& items) {
    std::vector<T*> children = Populate<T>(parent, *first.View(), container, std::views::drop(items, 1));
    children.insert(children.begin(), &first);
    return children;
}

}  // namespace vantrel
