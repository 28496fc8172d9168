#pragma once

#include "engine/animation/animator.h"
#include "engine/render/particle_system.h"
#include "engine/scene/links.h"
#include "framework/stage/stage_service.h"

namespace vantrel {

/// Says that a level is hard, once its tiles lie, and stays in the header.
class HardLevelSign : public Component {
public:
    void EnableHardLevelTitle(bool isHard);

private:
    void Appear();

    StageTurn _turn;
    Ref<Animator> _hardLevelTitle;
    Ref<ParticleSystem> _hardLevelParticles;

    BOOST_DESCRIBE_CLASS(HardLevelSign, (Component), (), (), (_hardLevelTitle, _hardLevelParticles))
};

}  // namespace vantrel
