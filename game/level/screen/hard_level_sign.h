#pragma once

#include "engine/render/particle_system.h"
#include "engine/scene/links.h"

namespace vantrel {

/// Says that a level is hard, once its tiles lie, and stays in the header.
class HardLevelSign : public Component {
public:
    void Show(bool isHard);

private:
    Ref<SceneObject> _hardLevelTitle;
    Ref<ParticleSystem> _hardLevelParticles;

    BOOST_DESCRIBE_CLASS(HardLevelSign, (Component), (), (), (_hardLevelTitle, _hardLevelParticles))
};

}  // namespace vantrel
