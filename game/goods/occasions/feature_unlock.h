#pragma once

#include <string>

namespace vantrel {

/// A feature that opens when the player has come far enough: until then, the summaries of won levels lead up
/// to it. A feature needs nothing but this interface for that.
class IFeatureUnlock {
public:
    virtual ~IFeatureUnlock() = default;

    /// Whether it opens soon. The feature asks the `GameContentFeature`, with its own settings.
    virtual bool WillBeUnlocked(int& levelsLeft, int& unlockThreshold) const = 0;
    /// The sprite that stands for it.
    virtual std::string UnlockIcon() const = 0;
};

}  // namespace vantrel
