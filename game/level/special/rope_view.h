#pragma once

#include "engine/scene/links.h"
#include "engine/scene/scene_object.h"

namespace vantrel {

/// A rope between two tiles. It hangs, and swings when they move. When one has landed in the rack, it is held
/// there and pulls the other one in.
class RopeView : public Component {
public:
    void Tie(SceneObject& from, SceneObject& to);
    bool IsConnectedTo(const SceneObject& tile) const { return _from.Get() == &tile || _to.Get() == &tile; }
    /// The tile at the other end, none when that end is held.
    const SceneObject* OtherEnd(const SceneObject& tile) const {
        return (_from.Get() == &tile ? _to : _from).Get();
    }
    /// Holds the end of a tile as if it lay there, wherever it goes from here.
    void Hold(const SceneObject& tile, Vec3 place);
    bool IsHeld() const { return !_from || !_to; }
    void WiggleRope() { _speed += _wiggleAmount; }

    void OnLateUpdate() override;

private:
    Ref<SceneObject> _piece, _knot;
    Vec2 _position{0.5f, 0.47f};  ///< of a knot on its tile, where it hides no icon
    float _segmentLength = 0.2f;  ///< of the rope that one piece shows; it may overlap the next one
    float _slack = 1.03f;         ///< its length, by that of the straight way
    float _stiffness = 90, _damping = 7;
    Vec2 _wiggleAmount{0, -9};
    std::vector<Ref<SceneObject>> _pieces;
    Ref<SceneObject> _knots[2];
    Ref<SceneObject> _from, _to;  ///< the tiles; none for an end that is held
    float _length = 0;
    Vec2 _middle, _speed;  ///< of the rope's middle, which hangs on a spring

    BOOST_DESCRIBE_CLASS(RopeView, (Component), (), (),
                         (_piece, _knot, _position, _segmentLength, _slack, _stiffness, _damping,
                          _wiggleAmount))
};

}  // namespace vantrel
