#pragma once

#include "engine/scene/links.h"
#include "engine/scene/scene_object.h"

namespace vantrel {

/// A rope between two tiles. It hangs, swings when they move, and falls off when one of them rests in the
/// rack.
class RopeView : public Component {
public:
    void Tie(SceneObject& from, SceneObject& to);
    bool IsConnectedTo(const SceneObject& tile) const { return _from.Get() == &tile || _to.Get() == &tile; }
    void WiggleRope() { _speed += {0, -9}; }

    void OnLateUpdate() override;

private:
    Ref<SceneObject> _piece, _knot;
    std::vector<Ref<SceneObject>> _pieces;
    Ref<SceneObject> _knots[2];
    Ref<SceneObject> _from, _to;
    float _length = 0;
    Vec2 _middle, _speed;  ///< of the rope's middle, which hangs on a spring

    BOOST_DESCRIBE_CLASS(RopeView, (Component), (), (), (_piece, _knot))
};

}  // namespace vantrel
