#pragma once

#include "engine/scene/scene.h"

namespace vantrel {

/// Whether an object lies on the screen, which `screen` fills.
inline bool IsOnScreen(const SceneObject& screen, const SceneObject& object) {
    const Box box = screen.Rect()->LocalBox();
    const Vec3 world = object.WorldPosition();
    const Vec2 place = screen.ToLocal({world.x, world.y});
    return place.x > box.min.x && place.x < box.max.x && place.y > box.min.y && place.y < box.max.y;
}

/// Finds a view that the player sees: of all that are as asked for, the one that came last. `screen` is an
/// object that fills it.
template <class TView, class TTest>
const TView* FindNewestSeen(const SceneObject& screen, const TTest& isIt) {
    const TView* newest = nullptr;
    for (const auto& root : screen.GetScene().Roots()) {
        for (const TView* view : root->template GetAllBelow<TView>()) {
            const SceneObject& object = view->Object();
            const bool isSeen = object.IsActive() && IsOnScreen(screen, object);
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
