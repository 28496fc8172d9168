#pragma once

#include "framework/core/feature_resolver.h"

namespace vantrel {

struct GameContentData;

enum class UpdateType { None = 0, Forced = 1, Optional = 2 };

/// Knows from the server's settings whether this version of the game must or may be replaced by a newer one.
class GameUpdateFeature : public BaseFeature {
public:
    /// False for players below the update's level, who are not asked; the type is told all the same.
    bool IsUpdateAvailable(UpdateType& updateType) const;
};

/// The rule by itself. A forced update hides an optional one, even from players below its level.
bool IsUpdateAvailable(const GameContentData& content, int currentLevel, UpdateType& updateType);

}  // namespace vantrel
