#include "framework/popups/popup_service.h"
#include "game/goods/inventory/player_fixture.h"
#include "game/ground/states/state_ids.h"
#include "game/people/support/contact_us_feature.h"
#include "game/people/support/rate_us_feature.h"
#include "game/people/support/support_records.h"

namespace vantrel {
namespace {

TEST(ContactUsTest, KnowsAnEmailAddress) {
    for (const char* right : {"mai@garden.jp", "mai.sato@the-garden.example.co", "m@garden.jp",
                              "m\xC3\xBCller@garden.jp", "7_7@9a.museum"})
        EXPECT_TRUE(IsEmailAddress(right)) << right;
    for (const char* wrong :
         {"", "mai", "mai@", "@garden.jp", "mai@garden", "mai@garden.j", "mai@.jp", "mai..sato@garden.jp",
          "7@garden.jp", "mai@127.0.0.1", "mai@garden@jp.jp", "mai sato@garden.jp", "mai@garden.jp\n"})
        EXPECT_FALSE(IsEmailAddress(wrong)) << wrong;
}

class ContactUsMessageTest : public PlayerTest {
protected:
    /// Without the settings, from which letters begin.
    struct Letters : ContactUsFeature {
        void Initialize() override {}
    };
    void Enter(StateId state) {
        popups->SetCurrentState({.StateId = static_cast<int>(state)});
        popups->OnStateChange();
    }

    PopupService* popups = core.services.Find<PopupService>();
};

/// The player may have left the letter while it was on its way.
TEST_F(ContactUsMessageTest, CoversNoLevelThatIsPlayed) {
    auto& letters = Add<Letters>();
    LoadPlayer();
    int shown = 0;  // and gone again at once: there are no views here
    const Subscription messages = popups->OnPopupClosed.Add([&](PopupControllerCore&) { ++shown; });
    Enter(StateId::Gameplay);
    letters.ShowMessagePopup("Thank you!", "Your message is kept.");
    EXPECT_EQ(shown, 0);
    Enter(StateId::Lobby);
    EXPECT_EQ(shown, 1);
}

class RateUsTest : public PlayerTest {
protected:
    RateUsTest() {
        rating = &Add<RateUsFeature>();
        LoadPlayer();
    }
    /// The level at which the question comes next.
    int NextAfterLobbyAt(int level, bool isSeen = true) {
        user->UserStateData()->currentLevel = level;
        rating->CheckAndShowPopupIfReady();
        auto* popups = core.services.Find<PopupService>();
        const Subscription asked = popups->OnPopupClosed.Add([&](PopupControllerCore&) {
            if (isSeen) rating->SetSeen();
        });
        popups->CloseAllPopups(PopupCloseCommand::Close);
        return user->Part<SupportRecord>().nextRateUsShowAtLevel;
    }

    RateUsFeature* rating = nullptr;
};

TEST_F(RateUsTest, AsksOnceInEachRunUntilThereIsAnAnswer) {
    EXPECT_EQ(NextAfterLobbyAt(19), 20);
    EXPECT_EQ(NextAfterLobbyAt(20, false), 20) << "the player has left before its turn";
    EXPECT_EQ(NextAfterLobbyAt(20), 70);
    EXPECT_EQ(Stored<SupportRecord>().nextRateUsShowAtLevel, 70) << "nothing else saves it";
    EXPECT_EQ(NextAfterLobbyAt(80), 70);
    EXPECT_FALSE(rating->OnStarsGiven(4)) << "the store is for those who give five";
    EXPECT_EQ(Stored<SupportRecord>().nextRateUsShowAtLevel, -1);
}

TEST_F(RateUsTest, ServerSaysWhen) {
    content->GameContent().uiTriggers.data =
        UiTriggersContent{{{.trigger = {}, .level = 5, .type = "rateUs", .levelInterval = 10}}};
    EXPECT_EQ(NextAfterLobbyAt(8), 15);
}

}  // namespace
}  // namespace vantrel
