#pragma once

#include <functional>
#include <string>

#include "framework/core/feature_resolver.h"
#include "game/level/levels/level_data.h"

namespace vantrel {

class Preferences;

/// What a level has besides plain tiles.
struct LevelNews {
    bool HasGift = false;
    SpecialTileType NewMechanic{};  ///< a kind that the player has yet to be told of
};
/// What a level has besides plain tiles. Only the first board counts: the others come as a surprise.
LevelNews CheckLevelMechanics(const LevelData& level, const std::function<bool(SpecialTileType)>& isNew);

/// The next levels that bring something new; 0 for what is not in sight.
struct LevelOutlook {
    int NextGiftLevel = 0, NextNewMechanicLevel = 0, NextFeatureLevel = 0;
    SpecialTileType NextNewMechanicType{};
    std::string NextFeatureIcon;
};

/// Looks ahead for the next gift, the next kind of tiles that the player does not know, and the next feature
/// that opens.
class LevelProcessorFeature : public BaseFeature {
public:
    explicit LevelProcessorFeature(Preferences& preferences) : _preferences(preferences) {}

    /// Whether the current level has a gift.
    bool HasGift() const { return _news.HasGift; }
    bool HasNewMechanic() const;

    /// What was in sight before the last win, so that the level which is current now may be in it.
    const LevelOutlook& OutlookBeforeWin() const { return _outlookBeforeWin; }

    /// The level from which the way to the next new kind is counted.
    int LastUnlockedMechanicLevel() const;
    void SetLastUnlockedMechanicLevel(int level);

protected:
    void Initialize() override;

private:
    /// `known` is a kind that is no news any more.
    LevelNews Examine(const LevelData& level, SpecialTileType known) const;
    void FindClosestMechanics(const LevelData& current);
    void LookInto(int level, int search);
    void FindNextFeature();

    Preferences& _preferences;
    LevelNews _news;
    LevelOutlook _outlook, _outlookBeforeWin;
    int _lookedFrom = 0;
    int _seenUpTo = 0;  ///< levels are read once, until something that was in sight is reached
    int _search = 0;    ///< a newer one ends the one before
};

}  // namespace vantrel
