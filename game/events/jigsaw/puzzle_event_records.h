#pragma once

#include <string>
#include <vector>

#include "game/ground/items/items.h"
#include "game/player/content/feature_data.h"

namespace vantrel {

struct PuzzleEventStateNew {
    std::string _currentPuzzleName;
    std::vector<std::string> eventPuzzleNames, completedPuzzleNames;
    std::string lastCompletedCommonPuzzleName;
    int64_t endTime = 0;
    int doubleRewardsUsed = 0;
};
BOOST_DESCRIBE_STRUCT(PuzzleEventStateNew, (),
                      (_currentPuzzleName, eventPuzzleNames, completedPuzzleNames,
                       lastCompletedCommonPuzzleName, endTime, doubleRewardsUsed))

struct PuzzleGc {
    int pieceCount = 0;
    std::string puzzleName, rewardImageName;
    std::vector<ItemGameContent> reward;

    static constexpr FieldNote fieldNotes[] = {{.field = "pieceCount", .least = 1}};
};
BOOST_DESCRIBE_STRUCT(PuzzleGc, (), (pieceCount, puzzleName, rewardImageName, reward))

struct PuzzleEventGameContent : BaseGameContentFeature {
    std::vector<PuzzleGc> puzzles;
    CommonAdSettings adSettings;

    static constexpr FieldNote fieldNotes[] = {{"adSettings", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(PuzzleEventGameContent, (BaseGameContentFeature), (puzzles, adSettings))

/// The jigsaw event's part of the player's record.
struct PuzzleEventRecord {
    PuzzleEventStateNew puzzleEventData;
};
BOOST_DESCRIBE_STRUCT(PuzzleEventRecord, (), (puzzleEventData))

/// The jigsaw event's part of the server's settings.
struct PuzzleEventSettings {
    FeatureData<PuzzleEventGameContent> fragmentsOfClarity;
};
BOOST_DESCRIBE_STRUCT(PuzzleEventSettings, (), (fragmentsOfClarity))

}  // namespace vantrel
