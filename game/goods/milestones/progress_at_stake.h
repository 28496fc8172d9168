#pragma once

#include <optional>
#include <string>

namespace vantrel {

/// What a player reads before something is lost.
struct LossWarning {
    std::string sprite;
    std::string text;  ///< in the player's language
};

/// Progress that ends when a level of the main road is given up or left, such as a row of wins. A feature
/// needs nothing but this interface to be asked.
class IProgressAtStake {
public:
    virtual ~IProgressAtStake() = default;

    /// None when nothing would be lost.
    virtual std::optional<LossWarning> WarnOfLoss() const = 0;
};

}  // namespace vantrel
