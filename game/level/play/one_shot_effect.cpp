#include "game/level/play/one_shot_effect.h"

#include "engine/base/clock.h"
#include "engine/scene/scene.h"

namespace vantrel {

void OneShotEffect::OnUpdate() {
    if (_pool && _followed) Object().SetWorldPosition(_followed->WorldPosition());
    if (!_pool || (_left -= Engine().clock->Delta()) > 0) return;
    std::exchange(_pool, nullptr)->Return(*this);
}

}  // namespace vantrel
