#pragma once

#include <functional>

namespace vantrel {

/// A feature that has something to show once the tiles lie, before the player may begin.
class ILevelIntro {
public:
    virtual ~ILevelIntro() = default;
    /// Shows it. Calls back when it is done, at once if there is nothing to show.
    virtual void ShowBeforePlay(std::function<void()> onShown) = 0;
};

}  // namespace vantrel
