#include "game/lobby/menu/hamburger_menu.h"

#include <gtest/gtest.h>

namespace vantrel {
namespace {

TEST(HamburgerMenuTest, OffersTheWaysOutThatMakeSense) {
    const struct {
        bool isInLevel;
        int level;
        GameType gameType;
        bool home, restart;
    } cases[] = {{false, 9, GameType::Default, false, false},
                 {true, 2, GameType::Default, false, false},
                 {true, 3, GameType::Default, true, true},
                 {true, 9, GameType::ZenZone, true, true},
                 {true, 9, GameType::DailyChallenge, true, false}};
    for (const auto& expected : cases) {
        const MenuExits exits = ExitsOf(expected.isInLevel, expected.level, expected.gameType);
        EXPECT_EQ(exits.home, expected.home) << expected.level;
        EXPECT_EQ(exits.restart, expected.restart) << expected.level;
    }
}

}  // namespace
}  // namespace vantrel
