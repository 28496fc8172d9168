#pragma once

#include "game/events/base/live_event_feature.h"
#include "game/events/jigsaw/puzzle_event_records.h"
#include "game/goods/occasions/feature_unlock.h"
#include "game/goods/occasions/milestone_progress.h"
#include "game/goods/occasions/progress_at_stake.h"
#include "game/ground/debug/tester_commands.h"
#include "game/level/levels/gameplay_level.h"

namespace vantrel {

class PuzzleView;

/// The pictures that come up in turn where the server names none.
struct PuzzleEventConfiguration {
    std::vector<std::string> _puzzles;
};
BOOST_DESCRIBE_STRUCT(PuzzleEventConfiguration, (), (_puzzles))

/// The jigsaw event: puzzles to put together, one after the other. A level may hide a piece under its tiles,
/// and who wins it keeps the piece; chance says only then which of the missing ones it is.
class PuzzleEventFeature : public LiveEventOf<PuzzleEventSettings, PuzzleEventGameContent>,
                           public IProgressAtStake,
                           public IMilestoneProgress,
                           public IFeatureUnlock,
                           public ITesterCommands {
public:
    PuzzleEventFeature();

    /// Loads what the puzzles need. A step of the sign-in.
    void FetchPuzzleData(Done onComplete);

    int PuzzlesCount() const;
    /// The puzzle that is being put together; beyond the last one when all are done.
    int CurrentPuzzle() const;
    bool AreEventPuzzlesCompleted() const { return CurrentPuzzle() >= PuzzlesCount(); }
    const std::string& PictureOf(int puzzle) const;
    /// The same, or another one if that has been taken out since the cycle began.
    const std::string& PictureToShow(int puzzle) const;
    /// Shows a puzzle with its pieces. A picture that has to be fetched first comes later; white stands in
    /// for it.
    void LoadPuzzle(int puzzle, PuzzleView& view) const;
    const PuzzleGc& SettingsOf(int puzzle) const;
    std::vector<MilestoneReward> Track() const;
    /// Which pieces of a puzzle the player has, one entry for each.
    std::vector<bool> PiecesOf(int puzzle) const;
    /// Whether all pieces of the current puzzle are there, and its reward waits.
    bool IsCurrentPuzzleCompleted() const;

    /// The number of a missing piece, of the next puzzle when the current one is complete. -1 when nothing is
    /// missing.
    int GetRandomPuzzlePieceId() const;
    /// The pieces of this puzzle that were won since somebody has asked.
    std::vector<int> TakeNewPieces(int puzzle) { return TakeFrom(_unseenOnBoard, puzzle); }
    /// Hands over the reward of the puzzle that is complete, and goes on to the next one.
    void ClaimPuzzleReward(const PackageViewV2* from, std::function<void()> onReceived);
    /// Gives a missing piece, as if a level with one had been won. For testers.
    void GivePuzzleRewardCheat() { GivePuzzleRewardIfAvailable(); }

    void ShowEventPopup(PopupDisplayMode mode = PopupDisplayMode::Regular) override;
    void ShowPuzzleProgressPopup();
    LobbyProgress GetLobbyProgress() const override;
    bool HasNews() const override { return IsCurrentPuzzleCompleted(); }
    std::optional<LossWarning> WarnOfLoss() const override;
    std::vector<TesterCommand> Commands() override;
    FeatureType MilestoneFeature() const override { return FeatureType::PuzzleEventFeature; }
    std::optional<MilestoneProgressData> TryGetMilestoneProgress() const override;
    bool WillBeUnlocked(int& levelsLeft, int& unlockThreshold) const override {
        return GetFeature<GameContentFeature>()->WillBeUnlocked(Settings(), levelsLeft, unlockThreshold);
    }
    std::string UnlockIcon() const override { return "icon_puzzle"; }

protected:
    void Initialize() override;
    Cycle Record() const override;
    void SetLobbyProgressSeen() override { TakeFrom(_unseenInLobby, CurrentPuzzle()); }
    bool HasMilestones() const override;
    void CheckSettings() override;
    Value::Map DetailsOfReward() const override;
    CycleEnd HowItEnds() const override;
    void OnCycleEnded(const CycleEnd& end) override;
    void BeginCycle() override;

private:
    /// The piece of the level that is played.
    struct HiddenPiece {
        TilePtr tile;  ///< none in a level without one
        size_t board = 0;
        bool hasAppeared = false;
    };

    PuzzleEventStateNew& State() const;
    void HidePiece(GameplayLevel& level);
    void GivePuzzleRewardIfAvailable();
    void CompleteCurrentPuzzleAndSetNew();
    void SetNewPuzzle();
    std::vector<int> TakeFrom(std::vector<int>& pieces, int puzzle) const;

    std::vector<std::string> _pictures;
    HiddenPiece _hiddenPiece;
    int _pieceOfLastLevel = -1;                       ///< its number, if that level was won
    std::vector<int> _unseenOnBoard, _unseenInLobby;  ///< numbers of pieces that were won
};

}  // namespace vantrel
