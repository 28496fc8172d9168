#pragma once

#include <optional>
#include <vector>

#include "engine/base/contains.h"
#include "framework/core/config.h"
#include "game/ground/items/items.h"

namespace vantrel {

/// A stretch of levels with a reward at its end, and two marks on the way.
struct TileMetaGameTier {
    int Step1LevelsRequired = 0, Step2LevelsRequired = 0, Step3LevelsRequired = 0;
    Items Reward;

    int TotalLevelsRequired() const {
        return Step1LevelsRequired + Step2LevelsRequired + Step3LevelsRequired;
    }
};
BOOST_DESCRIBE_STRUCT(TileMetaGameTier, (),
                      (Step1LevelsRequired, Step2LevelsRequired, Step3LevelsRequired, Reward))

/// How far a player has come in a tier.
struct TileMetaGameProgress {
    const TileMetaGameTier* Tier = nullptr;
    int Levels = 0;

    /// Where its three steps end, in levels.
    std::vector<int> Marks() const {
        const int first = Tier->Step1LevelsRequired;
        return {first, first + Tier->Step2LevelsRequired, Tier->TotalLevelsRequired()};
    }
    /// Whether a step has just been done, and a lantern is lit.
    bool IsAtMark() const { return Contains(Marks(), Levels); }
    bool IsFull() const { return Levels == Tier->TotalLevelsRequired(); }
};

struct TileMetaGameConfig : BaseFeatureConfig {
    int _animationTilesPerLevel = 5;
    std::vector<TileMetaGameTier> _tiers;  ///< one after the other, from the first level on
    bool _allowFallbackTier = true;
    TileMetaGameTier _fallbackTier;  ///< after all others, again and again

    /// How far a player has come at a level. None behind the last tier, when nothing follows it.
    std::optional<TileMetaGameProgress> GetProgressForLevel(int level) const;
};
BOOST_DESCRIBE_STRUCT(TileMetaGameConfig, (BaseFeatureConfig),
                      (_animationTilesPerLevel, _tiers, _allowFallbackTier, _fallbackTier))

}  // namespace vantrel
