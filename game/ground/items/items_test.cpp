/*
 * Checks the arithmetic on `Items`, the reading of server entries, and the two checks that tell
 * whether such entries are known and can be given. The log recorder counts warnings, and a JSON
 * round trip shows that the contents of chests survive storage.
 */
#include "game/ground/items/items.h"

#include <gtest/gtest.h>

#include "engine/records/json.h"
#include "test_support/log_recorder.h"

namespace vantrel {
namespace {

std::vector<int64_t> Amounts(const std::vector<Currency>& entries) {
    std::vector<int64_t> amounts;
    for (const Currency& entry : entries) amounts.push_back(entry._amount);
    return amounts;
}

TEST(ItemsTest, SumsEntryByEntry) {
    Items a, b;
    a._coins = {{100}};
    a._noAds = {{5}};
    b._coins = {{50}, {20}};
    b._chests = {{1, "jade", a}};
    const Items sum = a + b;
    EXPECT_EQ(Amounts(sum._coins), (std::vector<int64_t>{150, 20}));
    EXPECT_EQ(Amounts(sum._noAds), (std::vector<int64_t>{5}));
    EXPECT_EQ(sum._chests.at(0)._skin, "jade");
    // Adding the sum to itself merges the chest with itself, so its contents go from 100 coins to
    // 200.
    EXPECT_EQ(Amounts((sum + sum)._chests.at(0)._items._coins), (std::vector<int64_t>{200}));
}

TEST(ItemsTest, ScalesWithHalvesToTheEvenSide) {
    // The products 7.5, 2.5, 1.5 and 3.5 go to 8, 2, 2 and 4, their even neighbours. A float can't
    // hold 30,000,001 exactly, so the last case would fail if amounts were scaled in float instead
    // of double.
    const struct {
        int64_t amount;
        double factor;
        int64_t expected;
    } cases[] = {{5, 1.5, 8}, {5, 0.5, 2}, {3, 0.5, 2}, {7, 0.5, 4}, {30'000'001, 2, 60'000'002}};
    for (const auto& [amount, factor, expected] : cases) {
        Items items;
        items._coins = {{amount}};
        items._puzzlePieces = {{amount, 3}};
        items._noAds = {{1440}};
        EXPECT_EQ((items * factor)._coins[0]._amount, expected) << amount << " * " << factor;
        EXPECT_EQ((items * factor)._puzzlePieces[0]._amount, amount);
        EXPECT_EQ((items * factor)._noAds[0]._amount, 1440);
    }
}

TEST(ItemsTest, ReadsWhatTheServerSends) {
    const LogRecorder log;
    const std::vector<ItemGameContent> sent{
        {.amount = 3, .type = "powerup", .variant = "undo"},
        {.amount = 9, .type = "powerup", .variant = "joker"},
        {.amount = 1, .type = "chest", .skin = "jade", .contents = {{.amount = 50, .type = "coin"}}},
        {.amount = 2, .type = "Coin"}};
    // The result is dropped on purpose: reading the same entries twice shows that a word is logged
    // once. The words told are remembered for the whole process, so these two must not have been
    // logged before this test.
    FromGameContentItems(sent);
    const Items items = FromGameContentItems(sent);
    EXPECT_EQ(log.Count(LogType::Warning, "powerup joker"), 1);
    // The server's words are matched by case, so "Coin" is unknown although "coin" is a kind.
    EXPECT_EQ(log.Count(LogType::Warning, "Coin"), 1);
    EXPECT_EQ(Amounts(items._undoPowerUps), (std::vector<int64_t>{3}));
    EXPECT_EQ(Amounts(items._chests.at(0)._items._coins), (std::vector<int64_t>{50}));
    EXPECT_TRUE(items._coins.empty());

    Items kept;
    ASSERT_TRUE(FromJson(ToJson(items), kept));
    EXPECT_EQ(Amounts(kept._chests.at(0)._items._coins), (std::vector<int64_t>{50}));
    ASSERT_TRUE(FromJson(R"({"_coins":[{"_amount":7}]})", kept));  // written before chests were kept
    EXPECT_EQ(Amounts(kept._coins), (std::vector<int64_t>{7}));
}

TEST(ItemsTest, WhatIsNothingIsKnownButCannotBeGiven) {
    const ItemGameContent nothing{.type = "coin"}, some{.amount = 5, .type = "coin"};
    const ItemGameContent newer{.amount = 5, .type = "wateringCan"};
    // The chest's own amount is 1, so the cases below show that its contents decide whether it is
    // worth anything.
    const auto chest = [](const ItemGameContent& item) {
        return ItemGameContent{.amount = 1, .type = "chest", .contents = {item}};
    };
    // The two answers differ where 0 coins stand alone, bare or in a chest. Beside 5 coins the
    // same entry can be given, while one unknown entry spoils both answers for the whole list.
    const struct {
        const char* what;
        std::vector<ItemGameContent> items;
        bool isKnown, canBeGiven;
    } cases[] = {{"an empty list", {}, true, true},
                 {"0 coins", {nothing}, true, false},
                 {"0 coins and more", {nothing, some}, true, true},
                 {"0 coins in a chest", {chest(nothing)}, true, false},
                 {"coins in a chest", {chest(some)}, true, true},
                 {"something new", {some, newer}, false, false},
                 {"something new in a chest", {some, chest(newer)}, false, false}};
    for (const auto& [what, items, isKnown, canBeGiven] : cases) {
        EXPECT_EQ(AreAllKnown(items), isKnown) << what;
        EXPECT_EQ(CanBeGiven(items), canBeGiven) << what;
    }
}

}  // namespace
}  // namespace vantrel
