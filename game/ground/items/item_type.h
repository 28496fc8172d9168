/*
 * Numbers the kinds of items and describes the enumerators to Boost.Describe, so that code can go
 * through them by name.
 */
#pragma once

#include <boost/describe/enum.hpp>

namespace vantrel {

/// The kinds of things that a player owns; the numbers are stored.
enum class ItemType {
    None = 0,
    Coins = 1,
    Clovers = 2,
    Lives = 3,
    UndoPowerUp = 4,
    ShufflePowerUp = 5,
    ThreeOutPowerUp = 6,
    Chest = 7,
    InfiniteLives = 8,
    Crown = 9,
    JokerPowerUp = 10,
    PuzzlePiece = 11,
    InfiniteUndoPowerUp = 12,
    InfiniteShufflePowerUp = 13,
    InfiniteThreeOutPowerUp = 14,
    YinYang = 15,
    PlayButton = 16,
    NoAds = 17
};
// This list is kept by hand beside the enum: an enumerator left out here still compiles but is
// absent from the description.
BOOST_DESCRIBE_ENUM(ItemType, None, Coins, Clovers, Lives, UndoPowerUp, ShufflePowerUp, ThreeOutPowerUp,
                    Chest, InfiniteLives, Crown, JokerPowerUp, PuzzlePiece, InfiniteUndoPowerUp,
                    InfiniteShufflePowerUp, InfiniteThreeOutPowerUp, YinYang, PlayButton, NoAds)

}  // namespace vantrel
