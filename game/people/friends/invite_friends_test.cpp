#include "game/people/friends/invite_friends_feature.h"

#include "game/goods/inventory/player_fixture.h"
#include "game/goods/mailbox/mailbox_feature.h"
#include "game/goods/mailbox/mailbox_records.h"

namespace vantrel {
namespace {

class InviteFriendsTest : public PlayerTest {
protected:
    InviteFriendsTest() {
        core.assets.data["config/FeatureConfigs/InviteFriendsFeatureConfig"] =
            R"({"_rewards": [{"_coins": [{"_amount": 10}]}, {"_coins": [{"_amount": 200}]}]})";
        mailbox = &Add<MailboxFeature>();
        friends =
            &features->Inject<InviteFriendsFeature>(std::make_shared<InviteFriendsFeature>(core.preferences));
        LoadPlayer();
    }
    InboxMessageData Write(const std::string& friendName, int coins = 0,
                           const std::string& type = "newInvitee") {
        InboxMessageData letter;
        letter.id = "from " + friendName;
        letter.type = type;
        if (coins > 0) letter.args.items = {CoinReward(coins)};
        mailbox->AddMessage(letter);
        return letter;
    }

    MailboxFeature* mailbox = nullptr;
    InviteFriendsFeature* friends = nullptr;
};

TEST_F(InviteFriendsTest, PaysOnceForEachOfTheFirstFriends) {
    int told = 0;
    const Subscription news = friends->OnNewInvitee.Add([&] { ++told; });
    for (const char* name : {"Mai", "Ken", "Mai", "Aki"}) Write(name);
    EXPECT_EQ(told, 3) << "Mai has written twice";
    EXPECT_EQ(friends->PendingInvitesCount(), 2);
    EXPECT_EQ(Stored<MailboxRecord>().claimedMessages.size(), 3u);
    EXPECT_EQ(Stored().pendingGrants.size(), 2u) << "nothing is lost when the game ends here";

    for (int i = 0; i < 3; ++i) friends->GrantReward();
    EXPECT_EQ(Stored().currencyData.coins, 1210);
    EXPECT_EQ(friends->Invitees(), 2);
}

TEST_F(InviteFriendsTest, OnePopupHandsOverAllThatWaits) {
    for (const char* name : {"Mai", "Ken"}) Write(name);
    friends->CheckAndShowPopup();
    auto* service = core.services.Find<PopupService>();
    int popups = 0;
    const Subscription closed = service->OnPopupClosed.Add([&](PopupControllerCore&) { ++popups; });
    service->CloseAllPopups(PopupCloseCommand::Close);
    EXPECT_EQ(popups, 1);
}

TEST_F(InviteFriendsTest, WhatALetterOfAFriendHoldsIsNotPaid) {
    Write("Mai", 500);
    EXPECT_EQ(Stored().currencyData.coins, 1000);
}

TEST_F(InviteFriendsTest, APresentTakenWithoutANetworkIsRemembered) {
    const InboxMessageData present = Write("Mai", 500, "deposit");
    for (int i = 0; i < 2; ++i) mailbox->Claim(present);
    EXPECT_EQ(Stored().currencyData.coins, 1500);
    EXPECT_EQ(Stored<MailboxRecord>().claimedMessages, std::vector{present.id});
}

TEST_F(InviteFriendsTest, LettersWaitBehindOneThatOnlyANewerGameCanRead) {
    Write("a survey", 0, "survey");
    Write("Mai");
    EXPECT_EQ(friends->PendingInvitesCount(), 0);
    InboxMessageData receipt;
    receipt.type = "purchaseFulfillment";
    receipt.args.items = {CoinReward(70)};
    mailbox->AddPurchaseConfirmationMessage(receipt);
    mailbox->Claim(receipt);
    EXPECT_EQ(Stored().currencyData.coins, 1070) << "what was paid for does not";
}

}  // namespace
}  // namespace vantrel
