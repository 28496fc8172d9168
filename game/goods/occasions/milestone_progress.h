#pragma once

#include <optional>
#include <string>

#include "game/ground/items/items.h"

namespace vantrel {

/// The features that won levels can bring forward. The numbers are stored.
enum class FeatureType {
    None = -1,
    MetaQuestFeature = 0,
    YinYangFeature = 1,
    TheCollectorFeature = 2,
    DailyChallengeFeature = 3,
    FortuneCookieFeature = 4,
    SamuraiBlitzFeature = 5,
    PuzzleEventFeature = 6,
    TilesOfFortuneFeature = 7,
    WinStreakFeature = 8,
    DragonStreakFeature = 9
};
BOOST_DESCRIBE_ENUM(FeatureType, None, MetaQuestFeature, YinYangFeature, TheCollectorFeature,
                    DailyChallengeFeature, FortuneCookieFeature, SamuraiBlitzFeature, PuzzleEventFeature,
                    TilesOfFortuneFeature, WinStreakFeature, DragonStreakFeature)

/// How far the next reward of an event is.
struct MilestoneProgressData {
    std::string Icon;  ///< the sprite of what is collected
    int Current = 0;   ///< before the level that was just won
    int Target = 0;    ///< 0 when there is nothing to show
    int Update = 0;    ///< what that level has added; may lead past the target
    Items Reward;
    FeatureType Feature = FeatureType::None;  ///< whose it is; the summary fills it in
};

/// An event whose next reward the summary of a won level may show. Besides this interface, it needs a
/// `FeatureType` of its own, and a name for that in `TargetPriorityToFeatureType`, by which the server puts
/// the events in order.
class IMilestoneProgress {
public:
    virtual ~IMilestoneProgress() = default;

    virtual FeatureType MilestoneFeature() const = 0;
    /// How far the next reward is. None while no milestone can be worked for. Asked several times for one
    /// level, it answers the same.
    virtual std::optional<MilestoneProgressData> TryGetMilestoneProgress() const = 0;
};

}  // namespace vantrel
