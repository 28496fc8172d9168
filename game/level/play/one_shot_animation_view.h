#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/animation/animator.h"
#include "engine/render/particle_system.h"
#include "engine/ui/image.h"
#include "framework/ui/pool.h"

namespace vantrel {

/// A short effect that plays once and then rests in its pool: a puff, a burst, a landing.
class OneShotAnimationView : public Component {
public:
    /// Plays the effect at `world`. It goes along with what it follows.
    void Play(Pool<OneShotAnimationView>& pool, Vec3 world, SceneObject* followed);
    /// Shows the icon of what the effect happens to.
    void SetIcon(const Sprite* icon) {
        for (const auto& image : _icons) image->SetSprite(icon);
    }

    void OnUpdate() override;

private:
    float _length = 0.8f, _left = 0;
    std::vector<Ref<Image>> _icons;
    Pool<OneShotAnimationView>* _pool = nullptr;
    Ref<SceneObject> _followed;

    BOOST_DESCRIBE_CLASS(OneShotAnimationView, (Component), (), (), (_length, _icons))
};

/// All short effects of a play, each under the name of its template below.
class EffectsView : public Component {
public:
    OneShotAnimationView& Play(const std::string& name, Vec3 world, SceneObject* followed = nullptr);

    void OnCreate() override;

private:
    std::map<std::string, Pool<OneShotAnimationView>> _pools;

    BOOST_DESCRIBE_CLASS(EffectsView, (Component), (), (), ())
};

}  // namespace vantrel
