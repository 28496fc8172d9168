#pragma once

#include "engine/animation/ease.h"
#include "engine/scene/component.h"

namespace vantrel {

/// The drop that flies from a tile with water to the counter.
class WaterDropView : public Component {
public:
    float _waterDropMoveTime = 0.25f;
    float _waterDropCurveMove = 1;  ///< how high it leaps on its way
    Ease _waterDropEasing = Ease::Linear;

    BOOST_DESCRIBE_CLASS(WaterDropView, (Component),
                         (_waterDropMoveTime, _waterDropCurveMove, _waterDropEasing), (), ())
};

}  // namespace vantrel
