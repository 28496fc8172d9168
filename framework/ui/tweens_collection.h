#pragma once

#include <vector>

#include "engine/animation/tween.h"

namespace vantrel {

/// The tweens that somebody has started and may have to stop.
class TweensCollection {
public:
    ~TweensCollection() { KillAllTweens(); }

    /// Adds a tween and gives it back, so that it can be set up further. One that completes on kill jumps to
    /// its end and calls back.
    TweenPtr Register(TweenPtr tween, bool completeOnKill = false);

    bool HaveAnyActiveTweens() const;
    void KillAllTweens() { Kill(nullptr); }
    void KillTweensForTarget(const Tracked& target) { Kill(&target); }

private:
    struct Entry {
        TweenPtr tween;
        bool completeOnKill;
    };

    void Kill(const Tracked* target);

    std::vector<Entry> _tweens;
};

}  // namespace vantrel
