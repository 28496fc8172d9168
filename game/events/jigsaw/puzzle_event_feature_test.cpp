#include "game/events/jigsaw/puzzle_event_feature.h"

#include <set>

#include "game/events/base/live_event_fixture.h"
#include "game/level/play/shipped_content_fixture.h"

namespace vantrel {
namespace {

/// Two puzzles of 2 and 3 pieces for 100 coins each, and pictures that no designer takes out.
class PuzzleEventTest : public LiveEventTest<ShippedContentTest> {
protected:
    PuzzleEventTest() {
        Add<PuzzlePieceItemFeature>();
        event = &Add<PuzzleEventFeature>();
        LoadPlayer();
        PuzzleEventGameContent settings;
        settings.active = true;
        settings.puzzles = {{2, "", "", {CoinReward(100)}}, {3, "", "", {CoinReward(100)}}};
        content->GameContent(&PuzzleEventSettings::fragmentsOfClarity) = {settings, Now() + 7 * Day};
        event->Init();
        Use("config", "PuzzleEventConfiguration",
            R"({"_puzzles": ["icon_gift", "icon_mail", "icon_puzzle", "icon_chest_open"]})");
        event->FetchPuzzleData({});
        LetItLoad();
    }
    /// True when there was a piece in the level.
    bool Play(bool isWon) {
        LevelData data;
        data.BoardsList.resize(2);
        GameplayLevel level(data, random);
        gameplay->OnLevelBuilt.Raise(level);
        gameplay->OnBoardChanged.Raise(0);
        const bool hadPieceAtOnce = event->WarnOfLoss().has_value();
        gameplay->OnBoardChanged.Raise(1);
        const bool hasPiece = !level.BoardsList[1].TilesList.empty();
        EXPECT_FALSE(hadPieceAtOnce);
        EXPECT_EQ(event->WarnOfLoss().has_value(), hasPiece);
        user->SaveTogether([&] {
            gameplay->OnLevelEnded.Raise(isWon);
            if (isWon) ++user->UserStateData()->currentLevel;
        });
        return hasPiece;
    }
    std::set<int> Pieces() const {
        std::set<int> ids;
        for (const PuzzlePieceItem& piece : Stored().currencyData.puzzlePieces) {
            EXPECT_EQ(piece._amount, 1);
            ids.insert(piece._id);
        }
        return ids;
    }
    const PuzzleEventStateNew& State() const { return user->Part<PuzzleEventRecord>().puzzleEventData; }
    void BeginNextCycle() {
        content->GameContent(&PuzzleEventSettings::fragmentsOfClarity).nextUpdateAt =
            *content->GameContent(&PuzzleEventSettings::fragmentsOfClarity).nextUpdateAt + Day;
        event->Init();
    }

    PuzzleEventFeature* event = nullptr;
};

TEST_F(PuzzleEventTest, GivesAPieceForEachLevelThatIsWonAtOnce) {
    EXPECT_TRUE(Play(false));
    EXPECT_FALSE(Play(true)) << "the level had its piece";
    EXPECT_EQ(Pieces(), std::set<int>());
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(Play(true));
    EXPECT_EQ(Pieces(), (std::set<int>{1, 2}));
    EXPECT_TRUE(event->IsCurrentPuzzleCompleted());
    EXPECT_EQ(event->TakeLobbyProgress().gained, 2);
    EXPECT_EQ(event->TakeLobbyProgress().gained, 0);
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(Play(true)) << "the next puzzle does not wait for the claim";
    EXPECT_EQ(Pieces(), (std::set<int>{1, 2, 101, 102, 103}));
    EXPECT_FALSE(Play(true)) << "nothing is missing any more";
    EXPECT_EQ(event->TakeNewPieces(0).size(), 2u);
    EXPECT_EQ(event->TakeNewPieces(1).size(), 3u);

    // A piece that comes with a reward is one that is missing too.
    user->UserStateData()->currencyData.puzzlePieces.erase(
        user->UserStateData()->currencyData.puzzlePieces.begin() + 4);
    Items reward;
    reward._puzzlePieces = {{1, 0}};
    inventory->Deposit(reward);
    EXPECT_EQ(Pieces().size(), 5u);
}

/// When a level is won, the piece has already left the board.
TEST_F(PuzzleEventTest, ReportsWhetherThePieceWasUncovered) {
    LevelData data;
    data.BoardsList.resize(1);
    GameplayLevel level(data, random);
    gameplay->OnLevelBuilt.Raise(level);
    gameplay->OnBoardChanged.Raise(0);
    for (const auto& [state, isCollected] : {std::pair(TileItemState::Unavailable, false),
                                             {TileItemState::Exposed, true},
                                             {TileItemState::Destroying, true}}) {
        level.BoardsList[0].TilesList.back()->State = state;
        Value::Map properties;
        gameplay->OnSendEgsEvent.Raise(properties);
        const Value report(properties);
        ASSERT_TRUE(report.Find("puzzlepiece_collected"));
        EXPECT_EQ(report.Find("puzzlepiece_collected")->IsTrue(), isCollected);
    }
}

TEST_F(PuzzleEventTest, PaysEachPuzzleOnceWhereverItIsInterrupted) {
    for (int i = 0; i < 5; ++i) Play(true);
    const Subscription saves = user->OnSaveUserState.Add([&](SaveUsrStateReason) {
        const auto claimed =
            static_cast<int64_t>(Stored<PuzzleEventRecord>().puzzleEventData.completedPuzzleNames.size());
        EXPECT_EQ(CoinsOf(Stored()), 1000 + 100 * claimed);
    });
    int received = 0;
    event->ClaimPuzzleReward(nullptr, [&] { ++received; });
    EXPECT_EQ(event->CurrentPuzzle(), 1);
    event->ClaimPuzzleReward(nullptr, [&] { ++received; });
    event->ClaimPuzzleReward(nullptr, [&] { ++received; });
    EXPECT_EQ(received, 2);
    EXPECT_TRUE(event->AreEventPuzzlesCompleted());
    EXPECT_EQ(Coins(), 1200);
}

TEST_F(PuzzleEventTest, GoesOnWithTheNextPictureInTheNextCycle) {
    const std::vector<std::string> first = State().eventPuzzleNames;
    ASSERT_EQ(first.size(), 2u);
    Play(true);
    BeginNextCycle();
    EXPECT_EQ(State().eventPuzzleNames, first) << "what was not finished begins anew";
    EXPECT_EQ(Pieces(), std::set<int>());

    const auto finishCycle = [this] {
        for (int i = 0; i < 5; ++i) Play(true);
        event->ClaimPuzzleReward(nullptr, [] {});
        BeginNextCycle();
        event->CloseCycle(*event->UntoldEnd());
    };
    finishCycle();
    EXPECT_EQ(CoinsOf(Stored()), 1200);
    EXPECT_EQ(event->CurrentPuzzle(), 0);
    EXPECT_EQ(Pieces(), std::set<int>());

    std::set<std::string> seen(first.begin(), first.end());
    for (int cycle = 0; cycle < 20; ++cycle) {
        for (const std::string& picture : State().eventPuzzleNames) {
            if (seen.insert(picture).second) continue;
            EXPECT_GT(seen.size(), first.size());
            EXPECT_EQ(picture, first[0]) << "all others come before one comes again";
            return;
        }
        finishCycle();
    }
    FAIL() << "the first picture never comes again";
}

TEST_F(PuzzleEventTest, PaysAtTheEndWhatTheCycleHasPromised) {
    auto& puzzles = content->GameContent(&PuzzleEventSettings::fragmentsOfClarity).data->puzzles;
    const std::string first = event->PictureOf(0);
    for (int i = 0; i < 2; ++i) Play(true);
    puzzles = {{9, "", "", {CoinReward(70)}}};
    BeginNextCycle();
    event->CloseCycle(*event->UntoldEnd());
    EXPECT_EQ(CoinsOf(Stored()), 1100);
    EXPECT_NE(event->PictureOf(0), first) << "that one is whole";

    for (int i = 0; i < 4; ++i) Play(true);
    puzzles = {{4, "", "", {CoinReward(70)}}};
    BeginNextCycle();
    EXPECT_TRUE(event->IsActive()) << "4 pieces of 9 are no picture";
    EXPECT_EQ(CoinsOf(Stored()), 1100);
}

TEST_F(PuzzleEventTest, KeepsAllPiecesWhenAPuzzleGetsSmaller) {
    int& size = content->GameContent(&PuzzleEventSettings::fragmentsOfClarity).data->puzzles[0].pieceCount;
    size = 16;
    for (int i = 0; i < 7; ++i) Play(true);
    size = 9;
    for (const int missing : {2, 1, 0}) {
        EXPECT_EQ(std::ranges::count(event->PiecesOf(0), false), missing);
        Play(true);
    }
    EXPECT_TRUE(event->IsCurrentPuzzleCompleted());
}

TEST_F(PuzzleEventTest, ShowsAnotherPictureInPlaceOfOneThatIsGone) {
    std::vector<std::string>& names = user->Part<PuzzleEventRecord>().puzzleEventData.eventPuzzleNames;
    const std::string second = names[1];
    names[0] = "puzzle_that_was_taken_out";
    EXPECT_EQ(event->PictureToShow(1), second);
    EXPECT_TRUE(event->PictureToShow(0).starts_with("icon_"));
    EXPECT_NE(event->PictureToShow(0), names[0]);
    EXPECT_NE(event->PictureToShow(0), second);
}

TEST_F(PuzzleEventTest, ARecordWithoutPicturesBeginsAnew) {
    user->Part<PuzzleEventRecord>().puzzleEventData.eventPuzzleNames.clear();
    event->FetchPuzzleData({});
    LetItLoad();
    EXPECT_EQ(event->PuzzlesCount(), 2);
}

}  // namespace
}  // namespace vantrel
