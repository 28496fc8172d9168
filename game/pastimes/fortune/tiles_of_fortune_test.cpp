#include <set>

#include "framework/popups/popup_controller.h"
#include "game/goods/inventory/player_fixture.h"
#include "game/goods/mailbox/mailbox_feature.h"
#include "game/goods/mailbox/mailbox_records.h"
#include "game/pastimes/fortune/tiles_of_fortune_feature.h"
#include "game/pastimes/fortune/tiles_of_fortune_records.h"
#include "game/people/friends/invite_friends_feature.h"

namespace vantrel {
namespace {

TEST(TilesOfFortuneGameTest, FirstThreeOfAKindWin) {
    using enum TilesOfFortuneRewardType;
    std::set<TilesOfFortuneRewardType> inFirstPlace;
    for (uint64_t seed = 1; seed < 40; ++seed) {
        Random random(seed);
        const int count = seed % 2 == 0 ? 4 : 2;
        TilesOfFortuneGame game({{Small, 5}, {Medium, count}, {Big, count}}, 12, 3, random);
        ASSERT_EQ(game.TilesCount(), 12u) << "one is too many, or three are missing";
        inFirstPlace.insert(game.TypeOf(0));
        EXPECT_TRUE(game.Flip(0));
        EXPECT_FALSE(game.Flip(0));
        EXPECT_FALSE(game.Flip(12));
        std::map<TilesOfFortuneRewardType, int> open{{game.TypeOf(0), 1}};
        for (size_t tile = 1; !game.Winner(); ++tile) {
            EXPECT_TRUE(game.Flip(tile));
            EXPECT_EQ(++open[game.TypeOf(tile)] == 3, game.Winner() == game.TypeOf(tile));
        }
        EXPECT_FALSE(game.Flip(11)) << "it is over";
    }
    EXPECT_EQ(inFirstPlace.size(), 3u) << "nobody knows where the big prize lies";
}

class TilesOfFortuneTest : public PlayerTest {
protected:
    TilesOfFortuneTest() {
        core.assets.data["config/FeatureConfigs/TilesOfFortuneConfig"] =
            R"({"ActiveTimeRanges": [{"StartDay": {"DayOfWeek": 4}, "EndDay": {"DayOfWeek": 4}}],
                "TileSets": [{"Type": "Big", "Reward": {"_coins": [{"_amount": 1000}]}}]})";
        Add<MailboxFeature>();
        friends =
            &features->Inject<InviteFriendsFeature>(std::make_shared<InviteFriendsFeature>(core.preferences));
        feature = &Add<TilesOfFortuneFeature>();
        LoadPlayer();
        TilesOfFortuneGameContent settings;
        settings.active = true;
        settings.unlockLevel = 20;
        settings.cooldownInMin = 30;
        settings.smallPrize = CoinReward(10);
        settings.bigPrize = CoinReward(500);
        content->GameContent(&TilesOfFortuneSettings::tilesOfFortune) = {settings, Now() + 1'000'000};
        feature->CheckEventSchedule();
    }
    static InboxMessageData LetterFrom(const std::string& friendName) {
        InboxMessageData letter;
        letter.id = "from " + friendName;
        letter.type = "newInvitee";
        return letter;
    }
    void Win(TilesOfFortuneRewardType type) { feature->SetCompleted(type, feature->GetRewardForType(type)); }
    /// The popup that comes with the next visit to the lobby.
    std::string Announced() {
        std::string view;
        auto* popups = core.services.Find<PopupService>();
        const Subscription closed =
            popups->OnPopupClosed.Add([&](PopupControllerCore& popup) { view = popup.AssetName(); });
        feature->CheckAndShowAnnouncePopup();
        popups->CloseAllPopups(PopupCloseCommand::Close);
        return view;
    }

    InviteFriendsFeature* friends = nullptr;
    TilesOfFortuneFeature* feature = nullptr;
};

TEST_F(TilesOfFortuneTest, EachFriendCountsOnceAndEachPrizeIsPaidOnce) {
    std::vector<std::string> torn;  // saves with only half of a change
    const Subscription saves = user->OnSaveUserState.Add([&](SaveUsrStateReason) {
        const UserStateData& now = *user->UserStateData();
        if (now.Part<TilesOfFortuneRecord>().tilesOfFortuneData.inviteAcceptedFreeGame &&
            now.Part<MailboxRecord>().claimedMessages.empty())
            torn.push_back("a game without its letter");
        if ((now.currencyData.coins > 1000 || !now.pendingGrants.empty()) !=
            (now.Part<TilesOfFortuneRecord>().tilesOfFortuneData.cooldownAt > 0))
            torn.push_back("a prize without its rest");
    });
    friends->HandleNewInvitee(LetterFrom("Mai"));
    friends->HandleNewInvitee(LetterFrom("Ken"));
    EXPECT_TRUE(Stored<TilesOfFortuneRecord>().tilesOfFortuneData.inviteAcceptedFreeGame);
    EXPECT_EQ(Stored<MailboxRecord>().claimedMessages.size(), 2u);

    feature->ClaimFreeGame();
    EXPECT_FALSE(Stored<TilesOfFortuneRecord>().tilesOfFortuneData.inviteAcceptedFreeGame)
        << "two friends, one game";
    friends->HandleNewInvitee(LetterFrom("Tom"));
    heldPrice->Hold({}, [this] { feature->ClaimFreeGame(); });  // the board is dealt
    friends->HandleNewInvitee(LetterFrom("Eve"));
    heldPrice->UseUp();  // with the first tile
    Win(TilesOfFortuneRewardType::Big);
    EXPECT_TRUE(Stored<TilesOfFortuneRecord>().tilesOfFortuneData.inviteAcceptedFreeGame)
        << "a friend who came while it was played";
    feature->ClaimFreeGame();
    EXPECT_EQ(Stored().currencyData.coins, 1000) << "until the player takes it";
    for (int i = 0; i < 2; ++i) {
        feature->ClaimPrize();
        EXPECT_EQ(Stored().currencyData.coins, 1500);
    }
    EXPECT_EQ(feature->GetState(), TilesOfFortuneState::Completed);
    EXPECT_NEAR(static_cast<double>(feature->GetCooldownExpiresAtTime()), 30 * 60, 2);

    friends->HandleNewInvitee(LetterFrom("Aki"));
    EXPECT_FALSE(Stored<TilesOfFortuneRecord>().tilesOfFortuneData.inviteAcceptedFreeGame)
        << "the tiles are resting";
    EXPECT_EQ(torn, std::vector<std::string>());
}

TEST_F(TilesOfFortuneTest, NewWeekKeepsTheGameThatAFriendBrought) {
    Win(TilesOfFortuneRewardType::Small);
    TilesOfFortuneData& record = user->Part<TilesOfFortuneRecord>().tilesOfFortuneData;
    record.inviteAcceptedFreeGame = record.announced = true;
    content->GameContent(&TilesOfFortuneSettings::tilesOfFortune).nextUpdateAt.reset();
    feature->CheckEventSchedule();
    EXPECT_TRUE(feature->Data().announced) << "the week goes on";
    core.Step(8 * 86'400);
    feature->CheckEventSchedule();
    EXPECT_FALSE(Stored<TilesOfFortuneRecord>().tilesOfFortuneData.announced);
    EXPECT_TRUE(Stored<TilesOfFortuneRecord>().tilesOfFortuneData.inviteAcceptedFreeGame);
    EXPECT_EQ(feature->GetState(), TilesOfFortuneState::New);
}

TEST_F(TilesOfFortuneTest, AFriendsGameOpensUntilThePlayerHasSeenIt) {
    EXPECT_EQ(Announced(), "TilesOfFortuneAnnouncePopup");
    feature->SetSeen();
    EXPECT_EQ(Announced(), "");
    friends->HandleNewInvitee(LetterFrom("Mai"));
    core.services.Find<PopupService>()->CloseAllPopups(PopupCloseCommand::Close);
    for (int visit = 0; visit < 2; ++visit) EXPECT_EQ(Announced(), "TilesOfFortunePopup");
    feature->SetSeen();
    EXPECT_EQ(Announced(), "");
}

TEST_F(TilesOfFortuneTest, BuildKnowsWhatTheServerDoesNotSay) {
    auto& sent = content->GameContent(&TilesOfFortuneSettings::tilesOfFortune);
    const auto bigPrize = [this] {
        return TotalOf(feature->GetRewardForType(TilesOfFortuneRewardType::Big)._coins);
    };
    EXPECT_EQ(bigPrize(), 500);
    sent.data->bigPrize = {.amount = 1, .type = "wateringCan"};
    EXPECT_EQ(bigPrize(), 1000) << "in place of what only a newer game knows";
    sent = {};
    EXPECT_EQ(bigPrize(), 1000);
    EXPECT_TRUE(feature->IsAvailable()) << "in the week's window";
    Win(TilesOfFortuneRewardType::Small);
    EXPECT_NEAR(static_cast<double>(feature->GetCooldownExpiresAtTime()), 6 * 3600, 2);
}

TEST_F(TilesOfFortuneTest, FriendWhoComesTooEarlyBringsNoGame) {
    const auto hasGame = [this] {
        friends->HandleNewInvitee(LetterFrom("Mai"));
        return Stored<TilesOfFortuneRecord>().tilesOfFortuneData.inviteAcceptedFreeGame;
    };
    user->UserStateData()->currentLevel = 19;
    EXPECT_FALSE(hasGame());
    user->UserStateData()->currentLevel = 20;
    content->GameContent(&TilesOfFortuneSettings::tilesOfFortune).data->active = false;
    EXPECT_FALSE(hasGame()) << "they are switched off";
    content->GameContent(&TilesOfFortuneSettings::tilesOfFortune).data->active = true;
    EXPECT_TRUE(hasGame());
}

}  // namespace
}  // namespace vantrel
