#pragma once

#include "engine/render/drawable.h"

namespace vantrel {

/// Draws nothing and takes touches: the whole screen behind a popup, or a tile's place on the board.
class TouchArea : public Drawable {
public:
    TouchArea() { _takesTouches = true; }

    /// Lets an object take touches by whatever it is drawn with; one without a look gets an area of its own.
    static void MakeTouchable(SceneObject& object);

    void SetSize(Vec2 size) { _size = size; }
    Box LocalBounds() const override;
    void Draw(DrawList&, Color) override {}

private:
    Vec2 _size;  ///< around the object's place; without it the rectangle counts

    BOOST_DESCRIBE_CLASS(TouchArea, (Drawable), (), (), (_size))
};

}  // namespace vantrel
