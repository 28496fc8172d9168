#pragma once

#include "framework/core/result.h"

namespace vantrel {

/// A piece of the summary of a won level that tells more than the reward, such as a bar that grows or a tower
/// that is climbed. It is the controller of a view that lies in the summary's file below "progress"; the
/// widgets play one after the other, in the order of that file.
class ISummaryWidget {
public:
    virtual ~ISummaryWidget() = default;

    /// The level is won, and the next one is current already. False when there is nothing to show; then its
    /// view stays hidden.
    virtual bool Prepare() = 0;
    virtual void Play(Done onComplete) = 0;
    /// The player does not want to wait: shows at once how it ends. `Play` may have begun, and nobody waits
    /// for its report any more.
    virtual void Skip() = 0;
};

}  // namespace vantrel
