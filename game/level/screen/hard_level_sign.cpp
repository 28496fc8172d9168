#include "game/level/screen/hard_level_sign.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"

namespace vantrel {

void HardLevelSign::Show(bool isHard) {
    constexpr float titleDelay = 1.5f, particlesTime = 4;
    Tweens& tweens = *Engine().tweens;
    tweens.KillTarget(*this);
    _hardLevelTitle->SetActive(false);
    _hardLevelParticles->Stop();
    if (!isHard) return;
    tweens.DelayedCall(this, titleDelay, [this] {
        _hardLevelTitle->SetActive(true);
        _hardLevelParticles->Play();
        PlaySound("sfx_hard_level");
    });
    tweens.DelayedCall(this, titleDelay + particlesTime, [this] { _hardLevelParticles->Stop(); });
}

}  // namespace vantrel
