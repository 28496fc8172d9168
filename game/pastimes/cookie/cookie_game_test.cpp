#include <gtest/gtest.h>

#include <algorithm>

#include "engine/base/random.h"
#include "game/pastimes/cookie/cookie_game.h"

namespace vantrel {
namespace {

FortuneCookieGameContentV2 Rules() {
    FortuneCookieGameContentV2 rules;
    rules.levels = {
        {.isGoldenRound = false, .forceBlackCat = false, .blackCatChance = 0, .continuePrice = 100},
        {.isGoldenRound = true, .forceBlackCat = true, .blackCatChance = 0, .continuePrice = 200},
        {.isGoldenRound = false, .forceBlackCat = true, .blackCatChance = 1, .continuePrice = 300}};
    rules.listOfRewards = {
        {.from = 1,
         .to = 3,
         .items = {{.name = "coins",
                    .chance = 1,
                    .rarity = "",
                    .item = {.amount = 10, .type = "coin", .variant = "", .skin = "", .contents = {}}}}},
        {.from = 2, .to = 2, .items = {}}};
    return rules;
}

size_t CatsOf(const CookieGame& game) {
    return static_cast<size_t>(
        std::ranges::count_if(game.Cookies(), [](const auto& cookie) { return cookie.isBadLuck; }));
}

size_t GoodCookieOf(const CookieGame& game) {
    return static_cast<size_t>(
        std::ranges::find_if(game.Cookies(), [](const auto& cookie) { return !cookie.isBadLuck; }) -
        game.Cookies().begin());
}

TEST(CookieGameTest, RoundsAddUpAndTheCatStopsThem) {
    for (uint64_t seed = 1; seed < 50; ++seed) {
        Random random(seed);
        CookieGame game(Rules(), 4, random);
        EXPECT_EQ(CatsOf(game), 0u);
        EXPECT_TRUE(game.Pick(0));
        EXPECT_EQ(TotalOf(game.Total()._coins), 10);
        EXPECT_EQ(game.ContinuePrice(), 200);

        ASSERT_EQ(CatsOf(game), 1u);
        size_t cat = 0;
        while (!game.Cookies()[cat].isBadLuck) ++cat;
        EXPECT_FALSE(game.Pick(cat));
        EXPECT_EQ(game.Round(), 2);
        EXPECT_TRUE(game.Pick(GoodCookieOf(game)));
        EXPECT_EQ(TotalOf(game.Total()._coins), 30);  // a golden round

        EXPECT_EQ(CatsOf(game), 2u);
        EXPECT_TRUE(game.Pick(GoodCookieOf(game)));
        EXPECT_TRUE(game.IsOver());
        EXPECT_FALSE(game.Pick(0));
        EXPECT_EQ(TotalOf(game.Total()._coins), 40);
    }
}

TEST(CookieGameTest, WithoutPrizesTheCatIsInEachCookie) {
    Random random(1);
    FortuneCookieGameContentV2 rules = Rules();
    rules.listOfRewards.clear();
    CookieGame game(rules, 2, random);
    ASSERT_EQ(CatsOf(game), 2u);
    for (const size_t cookie : {0u, 1u}) {
        EXPECT_TRUE(game.CanPick());
        EXPECT_FALSE(game.Pick(cookie));
    }
    EXPECT_FALSE(game.CanPick()) << "nobody is to pay for nothing";
    rules.levels.clear();
    EXPECT_TRUE(CookieGame(rules, 0, random).IsOver());
}

}  // namespace
}  // namespace vantrel
