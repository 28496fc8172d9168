/*
 * Tests the rules for names, unlocking and dates by themselves, and the feature by real requests
 * to a small server that the fixture runs. A feature test first sets the answer, then calls the
 * feature, and then drives the client and the frames until the callback has come. An answer stays
 * in place until it is replaced, so one can serve several requests.
 */
#include <gtest/gtest.h>

#include <atomic>

#include "engine/device/device.h"
#include "engine/records/message_pack.h"
#include "framework/net/http_service.h"
#include "game/people/profile/edit_profile_feature.h"
#include "game/people/profile/user_name.h"
#include "game/people/profile/user_profile_popup.h"
#include "game/player/login/login_service.h"
#include "game/player/user/user_state_feature.h"
#include "test_support/core_services.h"
#include "test_support/small_server.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

// Length counts letters, not bytes: "é" takes two bytes in UTF-8 and is refused just as "A" is,
// and "Zoë" has length 3 in four bytes. The signs × and ÷ stand among the accented letters in
// Unicode, so a plain range would let them in. "\xC3" at the end is a sequence cut short, and
// "\xFF" never occurs in UTF-8.
TEST(UserNameTest, NamesAreLatinLettersDigitsAndLittleElse) {
    const struct {
        const char* name;
        bool isValid;
    } cases[] = {{"Ana", true},       {"Zoë-2 _x", true}, {"ÀÖØöøÿ", true},   {"A", false},
                 {"é", false},        {"", false},        {"Ana!", false},    {"<b>Ana", false},
                 {"a×b", false},      {"a÷b", false},     {"Ana\xC3", false}, {"Аня", false},
                 {"Ana\nBob", false}, {"Ana\xFF", false}, {"🌸🌸🌸", false}};
    for (const auto& c : cases) EXPECT_EQ(IsNameValid(c.name), c.isValid) << c.name;
    EXPECT_EQ(Trimmed("  Zoë-2 \n"), "Zoë-2");
    EXPECT_EQ(Trimmed(" \t "), "");
    EXPECT_EQ(LengthOf("Zoë"), 3u);
}

TEST(UnlockRulesTest, AvatarsOpenAfterSoManyTimesAndRememberThemInTheirOwnForm) {
    const struct {
        AvatarRuleKind kind;
        // How many updates open the avatar, counted from a fresh rule.
        int times;
        const char* fresh;
        const char* afterOne;
    } cases[] = {
        {AvatarRuleKind::DailyCalendarRule, 1, R"({"avatarName":"panda","_completeCalendar":false})",
         R"({"avatarName":"panda","_completeCalendar":true})"},
        {AvatarRuleKind::PuzzleRule, 20, R"({"avatarName":"panda","_completePuzzles":20})",
         R"({"avatarName":"panda","_completePuzzles":19})"},
        {AvatarRuleKind::ZenZoneRule, 5, R"({"avatarName":"panda","_completeZenZoneLevels":5})",
         R"({"avatarName":"panda","_completeZenZoneLevels":4})"},
        {AvatarRuleKind::YinYangRule, 20, R"({"avatarName":"panda","_completedMilestones":0})",
         R"({"avatarName":"panda","_completedMilestones":1})"},
        {AvatarRuleKind::TheCollectorRule, 30, R"({"avatarName":"panda","_completedMilestones":0})",
         R"({"avatarName":"panda","_completedMilestones":1})"},
        {AvatarRuleKind{2'000'000'000}, 1, R"({"avatarName":"panda","_completeCalendar":false})",
         R"({"avatarName":"panda","_completeCalendar":true})"},
    };
    // Each kind is stored after one update, read back and then brought to its end. For 20 puzzles,
    // the stored 19 are left, and the loop makes 19 more updates, finding the avatar still locked
    // before each. Where once is enough, the loop does not run at all, and the rule must be open
    // right after reading. The huge kind has to behave like the first one in the table.
    for (const auto& c : cases) {
        UnlockAvatarRule rule{c.kind, "panda", {}};
        EXPECT_EQ(rule.Serialize(), c.fresh);
        rule.UpdateProgress();
        EXPECT_EQ(rule.Serialize(), c.afterOne);
        // Given another name than the stored one, to show that reading takes over the progress and
        // not the name.
        UnlockAvatarRule stored{c.kind, "fox", {}};
        ASSERT_TRUE(stored.Deserialize(c.afterOne));
        for (int i = 1; i < c.times; ++i) {
            EXPECT_FALSE(stored.IsUnlocked()) << c.fresh << " after " << i;
            stored.UpdateProgress();
        }
        EXPECT_TRUE(stored.IsUnlocked()) << c.fresh;
        EXPECT_EQ(stored.avatarName, "fox") << "the configuration says whose it is";
        // A text that cannot be read must leave the progress alone, so the rule stays unlocked.
        // The last one is good JSON, but its values have the wrong type for their fields, and the
        // Zen Zone rule does not find its field in it.
        for (const char* broken :
             {"", "{", "[]", "{}",
              R"({"_completePuzzles":"x","_completeCalendar":3,"_completedMilestones":1e99})"}) {
            EXPECT_FALSE(stored.Deserialize(broken)) << broken;
            EXPECT_TRUE(stored.IsUnlocked()) << broken;
        }
    }
}

// The level itself already opens a frame: 14 is too low for 15, and 15 is enough. With a key the
// level has no say, so "gold" stays locked at 99 and, once marked, is open at 1.
TEST(UnlockRulesTest, FramesOpenAtALevelOrWithAPurchase) {
    Preferences preferences;
    const UnlockFrameRule byLevel{15, "bamboo", "", ""}, byPurchase{15, "gold", "sale_frame", ""};
    EXPECT_TRUE(byLevel.IsLocked(14, preferences));
    EXPECT_FALSE(byLevel.IsLocked(15, preferences));
    EXPECT_TRUE(byPurchase.IsLocked(99, preferences));
    byPurchase.SetUnlocked(preferences);
    EXPECT_FALSE(byPurchase.IsLocked(1, preferences));
}

// The time is in milliseconds since 1970 and falls on 15 March 2023 in UTC. In the middle of a
// month, no time zone can turn it into another one.
TEST(UserProfileTest, PlaysSinceAMonth) { EXPECT_EQ(GetPlaySinceDate(1678838400000.0), "03/2023"); }

/// The feature with a server that gives one answer to everything.
struct ProfileTest : testing::Test {
    // InitFeatures runs only when the services and both features are in place, so that lookups
    // made during it can find them.
    ProfileTest() : device({.data = data.path, .content = {}}, {"--size", "550x1200"}) {
        core.assets.data["config/production/HTTPServiceConfig"] = R"({"RequestConfig":{"TimeoutMS":2000}})";
        core.assets.data["config/production/LoginServiceConfig"] = R"({"_usersUrl":"{server}/users"})";
        core.services.Inject<HTTPService>(std::make_shared<HTTPService>(client));
        auto& features = core.services.Inject<FeatureResolver>(std::make_shared<FeatureResolver>());
        user = &features.Inject<UserStateFeature>(std::make_shared<UserStateFeature>(core.preferences));
        core.services.Inject<LoginService>(
            std::make_shared<LoginService>(device, core.preferences, core.credentials, server.url));
        profile =
            &features.Inject<EditProfileFeature>(std::make_shared<EditProfileFeature>(core.preferences));
        features.InitFeatures();
        // An empty record, so each test starts with a player who has no name yet.
        core.preferences.SetText("Vantrel_UserSate", "{}");
        user->LoadUserData({});
    }

    template <class Reply>
    void Answer(const Reply& reply) {
        answer = "200 OK\r\n\r\n" + ToMessagePack(reply);
    }
    // Takes the flag by reference, since a callback run from within the loop changes it. Both the
    // client and the frames have to be moved on here for an answer to arrive. After 2000 rounds it
    // gives up and fails the expectation instead of hanging.
    void WaitFor(const bool& isDone) {
        for (int i = 0; i < 2000 && !isDone; ++i) {
            client.Wait(2);
            client.Poll();
            core.Step(0.002f);
        }
        EXPECT_TRUE(isDone);
    }
    // An empty result means that the server gave no usable answer; a refusal is an answer and
    // comes back with its error code.
    std::optional<UpdateOwnProfileResponse> Rename(const std::string& name) {
        std::optional<UpdateOwnProfileResponse> response;
        bool isDone = false;
        profile->SetUserName(name, [&](const UpdateOwnProfileResponse* given) {
            if (given) response = *given;
            isDone = true;
        });
        WaitFor(isDone);
        return response;
    }

    // The order of the members matters: they are destroyed from last to first. The server goes
    // before the strings and the counter that its function uses, and the core with its services
    // goes before the client and the device that were handed to them.
    const TempFolder data;
    std::string answer, lastRequest;  ///< changed only while no request is on its way
    std::atomic<int> requests = 0;
    SmallServer server{[this](const std::string& request) {
        lastRequest = request;
        ++requests;
        return answer;
    }};
    HttpClient client;
    Device device;
    CoreServices core;
    UserStateFeature* user = nullptr;
    EditProfileFeature* profile = nullptr;
};

TEST_F(ProfileTest, TheServerHasTheLastWordOnAName) {
    EXPECT_EQ(profile->GetUserName(), "Guest");
    int changes = 0;
    const Subscription told = profile->OnUserNameChanged.Add([&](const std::string&) { ++changes; });

    // The request itself succeeds with status 200 here; the refusal is in the body. The broken
    // answer further down has status 500 and must reach the callback as null. Neither may change
    // the name or raise the event.
    Answer(UpdateOwnProfileResponse{false, "", UpdateOwnProfileErrorCodes::DisplayNameContainsObscenity});
    const auto refused = Rename("Rude");
    ASSERT_TRUE(refused);
    EXPECT_EQ(refused->errorCode, UpdateOwnProfileErrorCodes::DisplayNameContainsObscenity);
    answer = "500 Broken\r\n\r\n";
    EXPECT_FALSE(Rename("Unheard"));
    EXPECT_EQ(profile->GetUserName(), "Guest");
    EXPECT_EQ(changes, 0);

    Answer(UpdateOwnProfileResponse{.success = true});
    EXPECT_TRUE(Rename("Zoë"));
    EXPECT_EQ(profile->GetUserName(), "Zoë");
    EXPECT_EQ(changes, 1);
}

// "panda" goes out at once. "fox", "koala" and "tiger" come while it is on its way, and only the
// last of them is sent. The name waits behind them as a third request, which carries the avatar
// too. Its callback comes last, so waiting for it is enough to count all three.
TEST_F(ProfileTest, TheServerHearsOfTheLatestAvatarLast) {
    Answer(UpdateOwnProfileResponse{.success = true});
    for (const char* avatar : {"panda", "fox", "koala", "tiger"}) profile->SetAvatarName(avatar);
    EXPECT_TRUE(Rename("Zoë"));
    EXPECT_EQ(requests, 3) << "the first, the latest, and the name";
    EXPECT_NE(lastRequest.find("tiger"), std::string::npos);
    EXPECT_NE(lastRequest.find("Zoë"), std::string::npos);
}

TEST_F(ProfileTest, ProfilesOfOthersAreKeptUntilNewerOnesCome) {
    // The result is ignored, so that the wait also ends when the fetch fails.
    const auto fetch = [this] {
        bool isDone = false;
        profile->FetchManyProfiles({"7"}, [&](const Result&) { isDone = true; });
        WaitFor(isDone);
    };
    PlayerProfileData seen;
    Answer(FetchManyProfilesResponse{{{"7", {"Ana", "panda", ""}}}});
    fetch();
    // The failed fetch must not drop what is known: "Ana" stays until the next good answer brings
    // "Anabel".
    answer = "500 Broken\r\n\r\n";
    fetch();
    ASSERT_TRUE(profile->TryGetPlayerProfileData("7", seen));
    EXPECT_EQ(seen.displayName, "Ana");
    Answer(FetchManyProfilesResponse{{{"7", {"Anabel", "panda", ""}}}});
    fetch();
    ASSERT_TRUE(profile->TryGetPlayerProfileData("7", seen));
    EXPECT_EQ(seen.displayName, "Anabel");
    EXPECT_FALSE(profile->TryGetPlayerProfileData("8", seen));
    EXPECT_FALSE(profile->TryGetPlayerProfileData("", seen));
    EXPECT_EQ(EditProfileFeature::GetGuestName("7"), EditProfileFeature::GetGuestName("7"));
}

}  // namespace
}  // namespace vantrel
