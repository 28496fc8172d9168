#include "game/level/screen/hard_level_sign.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/core/running_services.h"
#include "framework/platform/feedback.h"

namespace vantrel {

void HardLevelSign::EnableHardLevelTitle(bool isHard) {
    constexpr float titleDelay = 1.5f;
    _turn.End();
    Engine().tweens->KillTarget(*this);
    _hardLevelTitle->Object().SetActive(false);
    _hardLevelParticles->Stop();
    if (!isHard) return;
    Engine().tweens->DelayedCall(this, titleDelay, [this] {
        _turn.Ask(
            *RunningServices::Find<StageService>(), StageRole::Show, [this] { Appear(); },
            [this] { _hardLevelTitle->Skip(); });
    });
}

void HardLevelSign::Appear() {
    constexpr float particlesTime = 4;
    _hardLevelTitle->Object().SetActive(true);
    _hardLevelTitle->Play("HardTitle");
    _hardLevelTitle->OnEnd([this] { _turn.End(); });
    _hardLevelParticles->Play();
    PlaySound("sfx_hard_level");
    Engine().tweens->DelayedCall(this, particlesTime, [this] { _hardLevelParticles->Stop(); });
}

}  // namespace vantrel
