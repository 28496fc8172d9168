#pragma once

#include <boost/describe/enum.hpp>

namespace vantrel {

/// What the player had too few coins for.
enum class OutOfCoinsReason {
    Unknown,
    Undo,
    Shuffle,
    ThreeOut,
    Joker,
    RefillLives,
    Continue,
    Cookies,
    DailyChallenge
};
BOOST_DESCRIBE_ENUM(OutOfCoinsReason, Unknown, Undo, Shuffle, ThreeOut, Joker, RefillLives, Continue, Cookies,
                    DailyChallenge)

}  // namespace vantrel
