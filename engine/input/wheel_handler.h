#pragma once

namespace vantrel {

/// A component that the mouse wheel moves. The wheel turns for the nearest one, from what lies under the
/// pointer upwards, that has somewhere to go.
class IWheelHandler {
public:
    virtual ~IWheelHandler() = default;
    /// Moves by so many steps; above 0 the wheel turns away from the player. False when nothing can move.
    virtual bool OnWheel(float steps) = 0;
};

}  // namespace vantrel
