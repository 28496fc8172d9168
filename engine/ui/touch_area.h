#pragma once

#include "engine/render/drawable.h"

namespace vantrel {

/// Draws nothing and takes touches: the whole screen behind a popup, or a tile's place on the board.
class TouchArea : public Drawable {
public:
    TouchArea() { _takesTouches = true; }

    /// Lets an object take touches by whatever it is drawn with; one without a look gets an area of its own.
    static void MakeTouchable(SceneObject& object);

    /// Sets the area around the object's place, or around a point beside it.
    void SetSize(Vec2 size, Vec2 center = {}) {
        _size = size;
        _center = center;
    }
    Box LocalBounds() const override;
    void Draw(DrawList&, Color) override {}

private:
    Vec2 _size;  ///< without it the rectangle counts
    Vec2 _center;

    BOOST_DESCRIBE_CLASS(TouchArea, (Drawable), (), (), (_size))
};

}  // namespace vantrel
