#include "game/level/play/one_shot_animation_view.h"

#include "engine/base/clock.h"
#include "engine/scene/scene.h"

namespace vantrel {

void OneShotAnimationView::Play(Pool<OneShotAnimationView>& pool, Vec3 world, SceneObject* followed) {
    _followed = followed;
    Object().SetWorldPosition(world);
    _pool = &pool;
    _left = _length;
    if (auto* particles = Object().GetBelow<ParticleSystem>()) particles->Play();
    for (Animator* animator : Object().GetAllBelow<Animator>()) animator->Play("Play");
}

void OneShotAnimationView::OnUpdate() {
    if (_pool && _followed) Object().SetWorldPosition(_followed->WorldPosition());
    if (!_pool || (_left -= Engine().clock->Delta()) > 0) return;
    std::exchange(_pool, nullptr)->Return(*this);
}

void EffectsView::OnCreate() {
    constexpr int capacity = 3;
    std::vector<OneShotAnimationView*> templates;
    for (const auto& child : Object().Children()) templates.push_back(child->Get<OneShotAnimationView>());
    for (OneShotAnimationView* effect : templates)
        _pools.try_emplace(effect->Object().Name(), *effect, Object(), capacity);
}

OneShotAnimationView& EffectsView::Play(const std::string& name, Vec3 world, SceneObject* followed) {
    Pool<OneShotAnimationView>& pool = _pools.at(name);
    OneShotAnimationView& effect = pool.GetNext();
    effect.Play(pool, world, followed);
    return effect;
}

}  // namespace vantrel
