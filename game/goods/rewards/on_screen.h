#pragma once

#include "engine/scene/scene.h"

namespace vantrel {

/// Finds a view that the player sees: of all that are as asked for, the one that came last. `screen` is an
/// object that fills it.
template <class TView, class TTest>
const TView* FindNewestSeen(const SceneObject& screen, const TTest& isIt) {
    const TView* newest = nullptr;
    const Box box = screen.Rect()->LocalBox();
    for (const auto& root : screen.GetScene().Roots()) {
        for (const TView* view : root->template GetAllBelow<TView>()) {
            const SceneObject& object = view->Object();
            const Vec3 world = object.WorldPosition();
            const Vec2 place = screen.ToLocal({world.x, world.y});
            const bool isSeen = object.IsActive() && place.x > box.min.x && place.x < box.max.x &&
                                place.y > box.min.y && place.y < box.max.y;
            if (isSeen && isIt(*view) && (!newest || object.Id() > newest->Object().Id())) newest = view;
        }
    }
    return newest;
}

/// Makes a copy that lies where the original can be seen, whatever holds that one in its place.
inline SceneObject& CopyOnto(SceneObject& layer, const SceneObject& original) {
    const Vec2 size = original.Rect()->Size(), scale = original.WorldScale() / layer.WorldScale().x;
    SceneObject& copy = original.Copy(&layer);
    copy.Rect()->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    copy.Rect()->SetSize(size);
    copy.SetLocalScale(scale);
    copy.SetWorldPosition(original.WorldPosition());
    return copy;
}

}  // namespace vantrel
