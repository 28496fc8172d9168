#pragma once

#include <vector>

#include "engine/ui/image.h"

namespace vantrel {

/// A picture that is drawn within an outline of its own instead of its whole rectangle, so that large empty
/// corners cost nothing.
class PolygonImage : public Image {
public:
    void Draw(DrawList& list, Color color) override;

private:
    /// The outline's corners one after the other, from (0, 0) at the picture's lower left to (1, 1). It must
    /// not be bent inwards.
    std::vector<Vec2> _outline;

    BOOST_DESCRIBE_CLASS(PolygonImage, (Image), (), (), (_outline))
};

}  // namespace vantrel
