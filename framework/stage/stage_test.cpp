#include <gtest/gtest.h>

#include "framework/stage/stage_service.h"
#include "test_support/log_recorder.h"
#include "test_support/screen_services.h"

namespace vantrel {
namespace {

class StageTest : public testing::Test {
protected:
    /// Each call of what belongs to a turn adds a word.
    void Ask(StageTurn& turn, StageRole role, const std::string& name) {
        turn.Ask(
            &stage, role, [this, name] { said += name + " "; },
            [this, name, &turn] {
                said += "skip:" + name + " ";
                turn.End();
            });
    }
    std::string Said() { return std::exchange(said, {}); }
    void Tap() {
        game.input.PointerDown(game.scene, {});
        game.Frames(1);
        game.input.PointerUp(game.scene, {});
        game.Frames(1);
    }

    std::string said;
    ScreenServices game{{}};
    StageService& stage = game.services.Inject<StageService>(std::make_shared<StageService>(game.input));
    StageTurn ad, show, otherShow, popup, hint;
};

TEST_F(StageTest, OneAfterTheOther) {
    game.Frames(1);
    Ask(show, StageRole::Show, "show");
    Ask(hint, StageRole::Hint, "hint");
    Ask(popup, StageRole::Popup, "popup");
    Ask(otherShow, StageRole::Show, "other");
    Ask(show, StageRole::Show, "again");
    EXPECT_EQ(Said(), "show ") << "at once when the stage is free, and the others wait";
    EXPECT_FALSE(stage.IsCovered());
    show.End();
    game.Frames(1);
    EXPECT_EQ(Said(), "other ");
    otherShow.End();
    game.Frames(1);
    EXPECT_EQ(Said(), "popup ");
    EXPECT_TRUE(stage.IsCovered());
    Ask(ad, StageRole::Ad, "ad");
    EXPECT_EQ(Said(), "ad ") << "over the popup";
    popup.End();
    game.Frames(2);
    EXPECT_EQ(Said(), "");
    ad.End();
    game.Frames(1);
    EXPECT_EQ(Said(), "hint ");
    EXPECT_TRUE(stage.IsFree());
    Ask(popup, StageRole::Popup, "popup");
    EXPECT_EQ(Said(), "skip:hint popup ") << "a hint makes room";
}

TEST_F(StageTest, ATapEndsWhatIsOnlyForShow) {
    game.Frames(1);
    Ask(popup, StageRole::Popup, "popup");
    Ask(show, StageRole::Show, "show");
    Ask(otherShow, StageRole::Show, "other");
    Tap();
    EXPECT_EQ(Said(), "popup ") << "that tap was meant for the popup";
    popup.End();
    game.Frames(1);
    Tap();
    EXPECT_EQ(Said(), "show skip:show other skip:other ");
    EXPECT_TRUE(stage.IsFree());
}

TEST_F(StageTest, NobodyKeepsTheStageForEver) {
    game.Frames(1);
    {
        StageTurn gone;
        Ask(gone, StageRole::Show, "gone");
        Ask(show, StageRole::Show, "show");
    }
    game.Frames(1);
    EXPECT_EQ(Said(), "gone show ");
    Ask(popup, StageRole::Popup, "popup");
    LogRecorder log;
    game.Seconds(25);
    EXPECT_EQ(Said(), "popup ");
    EXPECT_EQ(log.Count(LogType::Error), 1);
}

}  // namespace
}  // namespace vantrel
