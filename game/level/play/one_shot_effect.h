#pragma once

#include "engine/animation/animator.h"
#include "engine/render/particle_system.h"
#include "framework/ui/pool.h"

namespace vantrel {

/// A short effect that plays once and then rests in its pool: a puff, a burst, a landing.
class OneShotEffect : public Component {
public:
    /// `world` is where it happens. It goes along with what it follows.
    static void Play(Pool<OneShotEffect>& pool, Vec3 world, SceneObject* followed = nullptr) {
        OneShotEffect& effect = pool.GetNext();
        effect._followed = followed;
        effect.Object().SetWorldPosition(world);
        effect._pool = &pool;
        effect._left = effect._length;
        if (auto* particles = effect.Object().GetBelow<ParticleSystem>()) particles->Play();
        for (Animator* animator : effect.Object().GetAllBelow<Animator>()) animator->Play("Play");
    }

    void OnUpdate() override;

private:
    float _length = 0.8f, _left = 0;
    Pool<OneShotEffect>* _pool = nullptr;
    Ref<SceneObject> _followed;

    BOOST_DESCRIBE_CLASS(OneShotEffect, (Component), (), (), (_length))
};

}  // namespace vantrel
