#pragma once

#include <string>

namespace vantrel {

struct GameplayTileData;

/// A feature that shows over the rack what three alike have brought for it.
class IMatchEffect {
public:
    virtual ~IMatchEffect() = default;
    /// The name of the effect; none when this kind of tile brings the feature nothing.
    virtual std::string EffectOf(const GameplayTileData& matched) const = 0;
};

}  // namespace vantrel
