#include "game/pastimes/cookie/callout_bubble.h"

#include "engine/animation/tweens.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"

namespace vantrel {

void CalloutBubble::Say(const std::vector<std::string>& callouts) {
    std::vector<std::string> fresh = callouts;
    if (fresh.size() > 1) std::erase(fresh, _lastSaid);
    Object().SetActive(!fresh.empty());
    if (fresh.empty()) return;
    _lastSaid = fresh[static_cast<size_t>(Engine().decoration->Range(0, static_cast<int>(fresh.size())))];
    _callout->Translate(_lastSaid);
    Engine().tweens->KillTarget(Object());
    Object().SetLocalScale(0.5f);
    Engine().tweens->Scale(Object(), 1, 0.3f)->SetEase(Ease::OutBack);
}

}  // namespace vantrel
