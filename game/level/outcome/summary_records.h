#pragma once

#include <string>
#include <vector>

#include "game/player/content/feature_data.h"

namespace vantrel {

struct EndGameSummaryNextRewardData {
    bool active = false;
    int levelsWithNoProgressForTargetSwitch = 0, animationThresholdInPercent = 0;
    std::vector<std::string> targetPriority;
};
BOOST_DESCRIBE_STRUCT(EndGameSummaryNextRewardData, (),
                      (active, levelsWithNoProgressForTargetSwitch, animationThresholdInPercent,
                       targetPriority))

struct EndGameSummaryNextMechanicData {
    bool active = false;
    int unlockLevel = 0, animationThresholdInLevel = 0;

    static constexpr FieldNote fieldNotes[] = {{"unlockLevel", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(EndGameSummaryNextMechanicData, (), (active, unlockLevel, animationThresholdInLevel))

struct EndGameSummaryNextSurpriseData {
    bool active = false;
    int displayThresholdInLevel = 0, animationThresholdInLevel = 0;

    static constexpr FieldNote fieldNotes[] = {{"displayThresholdInLevel", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(EndGameSummaryNextSurpriseData, (),
                      (active, displayThresholdInLevel, animationThresholdInLevel))

struct EndGameSummaryWinStreakData {
    bool active = false;
    int animationThresholdInLevel = 0;
};
BOOST_DESCRIBE_STRUCT(EndGameSummaryWinStreakData, (), (active, animationThresholdInLevel))

struct EndGameSummaryContent : BaseGameContentFeature {
    bool enableTapToSkip = false;
    EndGameSummaryNextRewardData nextReward;
    EndGameSummaryNextMechanicData nextMechanic;
    EndGameSummaryNextSurpriseData nextSurpriseSurprise;
    EndGameSummaryWinStreakData winStreakIndicator;
};
BOOST_DESCRIBE_STRUCT(EndGameSummaryContent, (BaseGameContentFeature),
                      (enableTapToSkip, nextReward, nextMechanic, nextSurpriseSurprise, winStreakIndicator))

/// The parts of the summary that can change without a new game, since they are content.
struct EndGameSummaryConfig {
    std::vector<std::string> _motivationalTexts;  ///< keys of the texts, of which each summary shows one
};
BOOST_DESCRIBE_STRUCT(EndGameSummaryConfig, (), (_motivationalTexts))

/// The summary's part of the server's settings.
struct SummarySettings {
    FeatureData<EndGameSummaryContent> endGameSummary;
};
BOOST_DESCRIBE_STRUCT(SummarySettings, (), (endGameSummary))

}  // namespace vantrel
