#pragma once

#include <functional>
#include <string>

#include "engine/animation/ease.h"

namespace vantrel {

class SceneObject;

/// How icons fly to where they are counted, and how that answers. Each view that lets some fly has one.
struct IconFlight {
    int _maxParticleAmount = 15;    ///< icons, however large the amount is
    float _effectDuration = 0.64f;  ///< of each icon's way
    float _spawnDuration = 0.675f;  ///< until the last of 15 icons has left; fewer take less
    /// How far an icon has come on the straight way, and how far it strays from it meanwhile: both over the
    /// time of its way.
    Curve _yMoveCurve{{{0, 0}, {0.34f, 0}, {0.56f, 0.04f}, {0.78f, 0.3f}, {1, 1}}};
    Curve _dispersionCurve{{{0, 0}, {0.17f, 0.75f}, {0.34f, 1}, {0.56f, 0.96f}, {0.78f, 0.7f}, {1, 0}}};
    float _dispersionMaximum = 0.9f;
    Vec2 _targetPunchStrength{0.25f, 0.25f};
    float _targetPunchDuration = 0.2f;
};
BOOST_DESCRIBE_STRUCT(IconFlight, (),
                      (_maxParticleAmount, _effectDuration, _spawnDuration, _yMoveCurve, _dispersionCurve,
                       _dispersionMaximum, _targetPunchStrength, _targetPunchDuration))

/// How many icons fly for an amount: as many as there are, or some that look like many.
int IconsFor(const IconFlight& flight, int64_t amount);

/// Lets copies of an icon spread and fly, one after the other, and sound as they land. `onLanded` comes with
/// the number of each, `onComplete` with the last one, also when there is nothing to fly.
void FlyIcons(const IconFlight& flight, SceneObject& icon, Vec3 from, Vec3 to, int count,
              const std::string& sound, std::function<void(int)> onLanded, std::function<void()> onComplete);

/// Lets jump what an icon has reached, be it still in the jump for the one before. `scale` is its own.
void PunchTarget(const IconFlight& flight, SceneObject& target, Vec2 scale = {1, 1}, float strength = 1);

}  // namespace vantrel
