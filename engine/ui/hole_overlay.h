#pragma once

#include "engine/input/pointer_handler.h"
#include "engine/render/drawable.h"
#include "engine/scene/links.h"

namespace vantrel {

/// Covers its rectangle and takes the touches there, but for a hole that shows the one thing to be pressed.
///
/// The hole is an object of its own, so that it can move and pulse. The picture is drawn where the hole is,
/// and its outermost pixels run on from there to the edges: it has to be opaque all around.
class HoleOverlay : public Drawable, public ITouchFilter {
public:
    HoleOverlay() { _takesTouches = true; }

    void SetHole(SceneObject* hole) { _hole = hole; }

    bool LetsTouch(Vec2 world) const override;
    Box LocalBounds() const override;
    void Draw(DrawList& list, Color color) override;

private:
    Box HoleBounds() const;

    const Sprite* _sprite = nullptr;
    Ref<SceneObject> _hole;

    BOOST_DESCRIBE_CLASS(HoleOverlay, (Drawable), (), (), (_sprite, _hole))
};

}  // namespace vantrel
