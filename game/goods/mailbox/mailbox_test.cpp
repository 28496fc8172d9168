#include <fstream>
#include <set>

#include "engine/device/device.h"
#include "engine/net/http_client.h"
#include "engine/records/message_pack.h"
#include "framework/attribution/deep_link_service.h"
#include "framework/net/http_service.h"
#include "framework/states/fsm.h"
#include "game/goods/inventory/player_fixture.h"
#include "game/goods/mailbox/mailbox_feature.h"
#include "game/ground/states/state_ids.h"
#include "game/player/login/login_service.h"
#include "game/player/realtime/ably_service.h"
#include "test_support/small_server.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

struct Inbox {
    std::vector<InboxMessageData> messages;
};
BOOST_DESCRIBE_STRUCT(Inbox, (), (messages))

/// Sends the same letters again and again, whatever it is told.
struct ForgetfulServer {
    using Deeds = std::set<std::string>;

    Inbox inbox;  ///< changed only between two visits
    Deeds told;   ///< what was done with which letter
    SmallServer server{[this](const std::string& request) {
        if (!request.starts_with("POST /")) return "200 OK\r\n\r\n" + ToMessagePack(inbox);
        told.insert(request.substr(6, request.find(" HTTP") - 6));
        return "200 OK\r\n\r\n" + ToMessagePack(Value(Value::Map{{"success", Value(false)}}));
    }};
};

/// A state that stands at once.
struct Place : FSMState {
    void OnStateEnter(Done onComplete) override { Report(onComplete); }
};

/// A player who comes, takes all letters, and goes.
class Visit : public PlayerTest {
public:
    /// `isInHurry`: plays before the letters are there.
    Visit(const std::filesystem::path& file, const std::string& server, bool isInHurry = false)
        : PlayerTest(file) {
        core.assets.data["config/production/HTTPServiceConfig"] = R"({"RequestConfig":{"TimeoutMS":2000}})";
        core.assets.data["config/production/LoginServiceConfig"] = R"({"_mailboxUrl":"{server}/"})";
        core.services.Inject<HTTPService>(std::make_shared<HTTPService>(client));
        core.services.Inject<LoginService>(
            std::make_shared<LoginService>(device, core.preferences, core.credentials, server));
        realtime = &core.services.Inject<AblyService>(std::make_shared<AblyService>());
        core.services.Inject<DeepLinkService>(std::make_shared<DeepLinkService>(device));
        mailbox = &Add<MailboxFeature>();
        if (core.preferences.Has("Vantrel_UserSate")) {
            features->InitFeatures();
            user->LoadUserData({});
        } else {
            LoadPlayer();
        }
        if (isInHurry) BeginToPlay();
        mailbox->InitMailbox({});
        Wait();
    }
    ~Visit() override { core.services.DisposeAllServices(); }
    void TestBody() override {}
    using PlayerTest::Stored, PlayerTest::user;

    /// As long as all requests take.
    void Wait() {
        for (int i = 0; i < 5 || (client.IsBusy() && i < 2000); ++i) {
            client.Wait(2);
            client.Poll();
            core.Step(0.002f);
            core.preferences.WriteIfAsked();
        }
    }
    int64_t CoinsAfter(const std::vector<InboxMessageData>& letters) {
        for (const InboxMessageData& letter : letters) mailbox->Claim(letter);
        Wait();
        return inventory->GetAmount(ItemType::Coins);
    }
    void BeginToPlay() {
        states = &core.services.Inject<ClientFSM>(std::make_shared<ClientFSM>());
        for (const StateId id : {StateId::Lobby, StateId::Gameplay}) {
            auto place = std::make_unique<Place>();
            place->Init(id, *states, /*isFallback=*/false, /*isBlockingPopups=*/false, 1000);
            place->AddTransition(StateTransitionId::ToLobby, StateId::Lobby);
            place->AddTransition(StateTransitionId::ToGameplay, StateId::Gameplay);
            states->AddState(std::move(place));
        }
        states->SetInitialState(StateId::Lobby);
        states->PerformTransition(StateTransitionId::ToGameplay);
    }
    int64_t CoinsAtHome() {
        states->PerformTransition(StateTransitionId::ToLobby);
        Wait();
        return inventory->GetAmount(ItemType::Coins);
    }
    int Popups() {
        auto& popups = *core.services.Resolve<PopupService>();
        int count = 0;
        const Subscription closed = popups.OnPopupClosed.Add([&](PopupControllerCore&) { ++count; });
        popups.CloseAllPopups(PopupCloseCommand::Close);
        return count;
    }

    HttpClient client;
    Device device{{}, {}};
    MailboxFeature* mailbox = nullptr;
    AblyService* realtime = nullptr;
    ClientFSM* states = nullptr;
};

struct MailboxTest : testing::Test {
    using Deeds = ForgetfulServer::Deeds;

    static InboxMessageData Letter(const std::string& id, const std::string& type, ItemGameContent item) {
        InboxMessageData letter;
        letter.id = id;
        letter.type = type;
        letter.args.items = {std::move(item)};
        return letter;
    }
    static ItemGameContent Coins(int amount) { return {.amount = amount, .type = "coin"}; }

    ForgetfulServer mail;
    const TempFolder data;
    const std::filesystem::path folder = data.path / "disk", file = folder / "preferences.json";
};

TEST_F(MailboxTest, ALetterIsPaidOnceHoweverOftenTheServerSendsIt) {
    const Inbox full{{Letter("correction", "state", Coins(-300)), Letter("present", "deposit", Coins(50))}};
    for (const bool isNamed : {true, true, false, true, false, false, true}) {
        mail.inbox = isNamed ? full : Inbox();
        mail.told.clear();
        Visit visit(file, mail.server.url);
        EXPECT_EQ(visit.CoinsAfter(mail.inbox.messages), 750);
        EXPECT_EQ(mail.told, (isNamed ? Deeds{"correction/dismiss", "present/claim"} : Deeds()));
    }
    // Most of these are forgotten some day, but none that is still sent.
    for (int i = 0; i < 150; ++i)
        mail.inbox.messages.push_back(Letter(std::to_string(i), "deposit", Coins(1)));
    for (int i = 0; i < 2; ++i) EXPECT_EQ(Visit(file, mail.server.url).CoinsAfter(mail.inbox.messages), 900);
    mail.inbox = full;
    EXPECT_EQ(Visit(file, mail.server.url).CoinsAfter({}), 900);
    mail.inbox = {};
    Visit later(file, mail.server.url);
    later.user->SaveUserData();
    EXPECT_EQ(later.Stored<MailboxRecord>().claimedMessages.size(), 100u);
}

TEST_F(MailboxTest, WhatOnlyANewerGameKnowsWaitsForIt) {
    const ItemGameContent can{.amount = 3, .type = "wateringCan"};
    mail.inbox = {{Letter("a", "deposit", can), Letter("b", "state", can),
                   Letter("c", "deposit", {.amount = 1, .type = "chest", .contents = {can}}),
                   Letter("", "state", Coins(9)), Letter("d", "deposit", Coins(20)),
                   Letter("e", "deposit", Coins(0)), Letter("f", "state", Coins(0))}};
    Visit visit(file, mail.server.url);
    EXPECT_EQ(visit.Popups(), 1) << "all around goes on";
    EXPECT_EQ(visit.CoinsAfter({mail.inbox.messages[4]}), 1020);
    EXPECT_EQ(mail.told, (Deeds{"d/claim", "f/dismiss"})) << "support may set 0 coins";
}

TEST_F(MailboxTest, AChestNeedsNoAmountAndTakesNothingAway) {
    const auto letter = Letter("chest", "deposit", {.type = "chest", .contents = {Coins(50), Coins(-30)}});
    const std::vector<ChestItem> chests = MailboxFeature::ItemsOf(letter)._chests;
    ASSERT_EQ(chests.size(), 1u);
    EXPECT_EQ(TotalOf(chests[0]._items._coins), 50);

    const auto odd = Letter("odd", "deposit", {.amount = -30, .type = "coin", .contents = {Coins(1)}});
    EXPECT_EQ(TotalOf(MailboxFeature::ItemsOf(odd)._coins), 0) << "only a chest holds something";
}

TEST_F(MailboxTest, SupportChangesNoRecordThatIsNotWholeOrBeingPlayed) {
    mail.inbox = {{Letter("correction", "state", Coins(100))}};
    Visit visit(file, mail.server.url, true);
    EXPECT_EQ(visit.CoinsAfter({}), 1000);
    visit.user->UserStateData()->isInitialInventoryPending = true;
    EXPECT_EQ(visit.CoinsAtHome(), 1000);
    visit.user->UpdateInitialInventory({Coins(50)});
    EXPECT_EQ(mail.told, Deeds());
    EXPECT_EQ(visit.CoinsAtHome(), 150);
    EXPECT_EQ(visit.CoinsAtHome(), 150);
    EXPECT_EQ(mail.told, Deeds{"correction/dismiss"});
}

TEST_F(MailboxTest, ALetterComesThatWasWrittenWhileTheLineWasAway) {
    Visit visit(file, mail.server.url);
    mail.inbox = {{Letter("present", "deposit", Coins(50)), Letter("correction", "state", Coins(100))}};
    visit.realtime->OnReconnected.Raise();
    visit.Wait();
    EXPECT_EQ(visit.Popups(), 1);
    EXPECT_EQ(visit.CoinsAfter({}), 1000) << "support's letters belong to the next start";
}

TEST_F(MailboxTest, TheServerHearsOnlyOfWhatIsOnTheDisk) {
    mail.inbox = {{Letter("present", "deposit", Coins(50))}};
    {
        Visit visit(file, mail.server.url);
        std::filesystem::remove_all(folder);
        std::ofstream(folder) << "in the way";
        EXPECT_EQ(visit.CoinsAfter(mail.inbox.messages), 1050);
        EXPECT_EQ(mail.told, Deeds());
    }
    std::filesystem::remove(folder);
    EXPECT_EQ(Visit(file, mail.server.url).CoinsAfter(mail.inbox.messages), 1050);
    EXPECT_EQ(mail.told, Deeds{"present/claim"});
}

}  // namespace
}  // namespace vantrel
