#pragma once

#include "engine/render/drawable.h"

namespace vantrel {

/// A ring around its object that bends the whole picture, as a stroke on a gong does. It is as wide as the
/// object is scaled, and as strong as it is opaque, so a clip lets it run. One at a time: the frontmost.
class ShockwaveEffect : public Drawable {
public:
    Box LocalBounds() const override { return {}; }
    void Draw(DrawList& list, Color color) override;

private:
    float _radius = 1, _strength = 0.4f;  ///< in the world

    BOOST_DESCRIBE_CLASS(ShockwaveEffect, (Drawable), (), (), (_radius, _strength))
};

}  // namespace vantrel
