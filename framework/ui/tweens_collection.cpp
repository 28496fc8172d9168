#include "framework/ui/tweens_collection.h"

#include <algorithm>

namespace vantrel {

TweenPtr TweensCollection::Register(TweenPtr tween, bool completeOnKill) {
    if (_tweens.size() == _tweens.capacity()) {
        std::erase_if(_tweens, [](const Entry& entry) { return !entry.tween->IsActive(); });
    }
    _tweens.push_back({tween, completeOnKill});
    return tween;
}

bool TweensCollection::HaveAnyActiveTweens() const {
    return std::ranges::any_of(_tweens, [](const Entry& entry) { return entry.tween->IsActive(); });
}

void TweensCollection::Kill(const Tracked* target) {
    const auto leaves = [target](const Entry& entry) { return !target || entry.tween->HasTarget(target); };
    std::vector<Entry> killed;  // what a completion starts anew must survive
    std::ranges::copy_if(_tweens, std::back_inserter(killed), leaves);
    std::erase_if(_tweens, leaves);
    // One that somebody else has ended in this frame still has its `OnEnd` to call: `Kill` drops that, too.
    for (const auto& [tween, completeOnKill] : killed) completeOnKill ? tween->Complete() : tween->Kill();
}

}  // namespace vantrel
