#pragma once

#include <string>
#include <vector>

#include "engine/base/math.h"
#include "game/level/levels/tile_kinds.h"

namespace vantrel {

/// The words for somebody who touches a tile that can't be taken yet.
struct SpecialTileTooltipHintPair {
    SpecialTileType Type{};
    std::string TooltipText;
};
BOOST_DESCRIBE_STRUCT(SpecialTileTooltipHintPair, (), (Type, TooltipText))

/// The words for players who meet a kind of tile for the first time.
struct SpecialTilePopupData {
    SpecialTileType Type{};
    std::string Title, Description;
};
BOOST_DESCRIBE_STRUCT(SpecialTilePopupData, (), (Type, Title, Description))

/// All texts about special tiles. They are content, so that they can change without a new game.
struct FTUEConfig {
    std::vector<SpecialTileTooltipHintPair> _specialTileTooltipHintPairs;
    std::vector<SpecialTilePopupData> _unlockMechanicsPopupDatas;
    Vec2 _tileTooltipOffset{0, 64};  ///< from the middle of an ordinary tile to where its tooltip points
    float _specialTileTooltipHideDelay = 4;
};
BOOST_DESCRIBE_STRUCT(FTUEConfig, (),
                      (_specialTileTooltipHintPairs, _unlockMechanicsPopupDatas, _tileTooltipOffset,
                       _specialTileTooltipHideDelay))

}  // namespace vantrel
