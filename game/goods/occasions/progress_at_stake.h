#pragma once

#include <optional>
#include <string>

namespace vantrel {

/// Lives have words of their own; also where none is lost, and where it has gone already.
enum class AtStake { Thing, Life, TakenLife, NoLife };

/// What a player reads before something is lost.
struct LossWarning {
    std::string sprite;
    /// The warning in the player's language. None for what was found in the level itself: all of that is
    /// shown together.
    std::string text;
    int count = 1;
    /// Whether it is a reason to ask the player; otherwise it is only named once there is another one.
    bool isWorthAsking = true;
    AtStake what = AtStake::Thing;
};

/// Progress that ends when a level of the main road is given up or left, such as a row of wins. A feature
/// needs nothing but this interface to be asked.
class IProgressAtStake {
public:
    virtual ~IProgressAtStake() = default;

    /// The warning, none when nothing would be lost.
    virtual std::optional<LossWarning> WarnOfLoss() const = 0;
};

}  // namespace vantrel
