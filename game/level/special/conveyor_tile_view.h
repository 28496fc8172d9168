#pragma once

#include "engine/scene/links.h"
#include "game/level/levels/gameplay_level.h"

namespace vantrel {

/// The belt under the tiles, as long as its tile: slats that run on between two rollers.
class ConveyorTileView : public Component {
public:
    void OnCreate() override;

    /// On by the length of a tile.
    void Run(float seconds);

private:
    Ref<SceneObject> _surface;  ///< moves, and is seen only within its parent
    Ref<SceneObject> _slats, _roller;
    Vec2 _forward;

    BOOST_DESCRIBE_CLASS(ConveyorTileView, (Component), (), (), (_surface, _slats, _roller))
};

}  // namespace vantrel
