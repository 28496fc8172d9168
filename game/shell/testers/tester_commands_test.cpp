/*
 * Checks how a typed line finds its command and what Run answers, with a small feature whose
 * commands change one counter. A line typed before there is a player must be refused and change
 * nothing. After a record is loaded, each line of a table is run and both its answer and the
 * counter are compared.
 */
#include <gtest/gtest.h>


#include "game/player/user/user_state_feature.h"
#include "game/shell/testers/tester_commands_feature.h"
#include "test_support/core_services.h"

namespace vantrel {
namespace {

// The name "add" is part of "add_much", so the table can tell the longest match from the first
// one.
class Till : public BaseFeature, public ITesterCommands {
public:
    std::vector<TesterCommand> Commands() override {
        return {{"add", "", [this](const std::string& amount) { coins += NumberIn(amount); }},
                {"add_much", "", [this](const std::string& more) { coins += more.empty() ? 1000 : 2000; }},
                {"till", "", [this](const std::string& number) { coins = KnownNumberIn(number); }}};
    }

    int coins = 0;
};

TEST(TesterCommandsTest, ALineRunsTheCommandThatItsFirstWordHolds) {
    CoreServices core;
    ConfigResolver configs(core.assets, core.preferences, Environment::qa);
    FeatureResolver features;
    features.Init(core.services, configs);
    auto& user = features.Inject<UserStateFeature>(std::make_shared<UserStateFeature>(core.preferences));
    auto& commands = features.Inject<TesterCommandsFeature>(std::make_shared<TesterCommandsFeature>());
    auto& till = features.Inject<Till>(std::make_shared<Till>());
    features.InitFeatures();

    EXPECT_NE(commands.Run("add 5"), "") << "there is no player yet";
    EXPECT_EQ(till.coins, 0);
    // Run gets past its check for a player only once this record is loaded.
    core.preferences.SetText("Vantrel_UserSate", "{}");
    user.LoadUserData({});

    // An argument that throws std::domain_error is answered with "doesn't exist!", another
    // exception with "failed!". The 1000 for "add_much " shows that a blank at the end does not
    // become an argument, which would give 2000.
    const struct {
        const char *line, *answer;
        int coins;
    } cases[] = {{"add 5", "", 5},
                 {"add 5 and more", "", 5},
                 {"xadd 7", "", 7},
                 {"add_much", "", 1000},
                 {"add_much ", "", 1000},
                 {"add", "add failed!", 0},
                 {"add 5x", "add 5x failed!", 0},
                 {"till 3", "", 3},
                 {"till song", "till song doesn't exist!", 0},
                 {"xyz", "xyz doesn't exist!", 0}};
    for (const auto& [line, answer, coins] : cases) {
        // The cases share one counter and most commands add to it, so it starts from zero each
        // time.
        till.coins = 0;
        EXPECT_EQ(commands.Run(line), answer);
        EXPECT_EQ(till.coins, coins) << line;
    }
}

}  // namespace
}  // namespace vantrel
