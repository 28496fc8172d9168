/*
 * Checks that described structs survive the way through JSON and MessagePack, and that bad input
 * is refused, clamped or skipped as the chosen function promises. Small structs carry the field
 * notes, limits and nesting that the tests need, and most tests read a text into one of them and
 * compare it with a default or with its JSON form. Many expectations rest on the default values of
 * these structs, so changing a default can break a test or quietly empty it of meaning.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <ctime>
#include <limits>

#include "engine/records/color.h"
#include "engine/records/each_field.h"
#include "engine/records/entry_by_entry.h"
#include "engine/records/json.h"
#include "engine/records/message_pack.h"
#include "engine/records/open_record.h"
#include "engine/records/serializable_dictionary.h"
#include "test_support/log_recorder.h"

namespace vantrel {
namespace {

// The numbers leave gaps, so a number can't be mistaken for a position in the list of names.
enum class Fruit { Peach = 1, Plum = 4 };
BOOST_DESCRIBE_ENUM(Fruit, Peach, Plum)

struct Base {
    // As a field of the base it comes before all fields of Basket, both in the written text and
    // when a record is given as a list.
    bool active = true;
};
BOOST_DESCRIBE_STRUCT(Base, (), (active))

struct Basket : Base {
    int64_t count = 7;
    float weight = 0.5f;
    Fruit fruit = Fruit::Plum;
    // The quotation mark makes each test that writes a basket depend on correct escaping.
    std::string name = "b\"asket";
    std::vector<Basket> inner;
    std::map<int, std::string> labels;
    std::optional<double> price;
    Color color{1, 0, 0, 1};
    std::string token = "key";
    Value extra;
    std::vector<uint8_t> picture;
    SerializableDictionary<std::string, int> shelves;

    // The token is masked in the log text and absent from MessagePack, but plain in JSON.
    // AnyNumber frees count from the usual limits, so a negative count gets as far as Fault.
    static constexpr FieldNote fieldNotes[] = {{"token", Secret | NotSent}, {"count", AnyNumber}};
    // A text that isn't empty refuses the record, and reading reports it as the error.
    std::string Fault() const { return count < 0 ? "a basket can't hold less than nothing" : ""; }
};
// The order here is the order of the written fields, with those of Base in front.
BOOST_DESCRIBE_STRUCT(Basket, (Base),
                      (count, weight, fruit, name, inner, labels, price, color, token, extra, picture,
                       shelves))

Basket Full() {
    Basket basket;
    basket.count = INT64_MAX;
    basket.inner.resize(1);
    basket.inner[0].fruit = Fruit::Peach;
    // One key is negative and the other is too large for a byte, since keys have to pass through
    // text and come back as numbers.
    basket.labels = {{-2, "two"}, {300, "many"}};
    basket.price = 1.25;
    // Has one element of each simple kind that a Value can hold, and an empty one at the end.
    basket.extra["list"] = Value::List{1, -70000, 2.5, "text", true, Value()};
    basket.picture = {0, 200};
    // Added in the reverse of alphabetical order, so that a dictionary that sorts its keys would
    // be noticed.
    basket.shelves["z"] = 1;
    basket.shelves["a"] = 2;
    return basket;
}

TEST(RecordsTest, JsonHasTheFieldsInTheirOrder) {
    Basket basket;
    basket.labels = {{3, "x"}};
    // The price is empty and therefore missing from the text, while the empty Value in extra is
    // written as null.
    EXPECT_EQ(
        ToJson(basket),
        R"({"active":true,"count":7,"weight":0.5,"fruit":4,"name":"b\"asket","inner":[],"labels":{"3":"x"},)"
        R"("color":"#FF0000","token":"key","extra":null,"picture":[],"shelves":{"keys":[],"values":[]}})");
    EXPECT_NE(ToLogText(basket).find(R"("token":"***")"), std::string::npos);
    EXPECT_NE(ToJson(Full()).find(R"("shelves":{"keys":["z","a"],"values":[1,2]})"), std::string::npos);
    // Not even the name of the field may be sent.
    EXPECT_EQ(ToMessagePack(basket).find("token"), std::string::npos);
}

TEST(RecordsTest, BothFormatsGiveBackWhatTheyGot) {
    const Basket basket = Full();
    Basket fromJson, fromPack;
    ASSERT_TRUE(FromJson(ToJson(basket), fromJson));
    ASSERT_TRUE(FromMessagePack(ToMessagePack(basket), fromPack));
    EXPECT_EQ(ToJson(fromJson), ToJson(basket));
    // The token was not in the pack. The texts agree all the same because Full leaves it at its
    // default, which fromPack has too.
    EXPECT_EQ(ToJson(fromPack), ToJson(basket));
    EXPECT_EQ(fromJson.count, INT64_MAX);
}

TEST(RecordsTest, UnusualTextsThatAreStillValid) {
    Basket basket;
    // An unknown key is skipped with all it contains, a whole number fits a float, 2.0 fits a
    // whole number, an enum may come by name, and null leaves a field as it was.
    EXPECT_TRUE(
        FromJson(R"({"unknown":{"deep":[1,{"a":null}]},"weight":3,"count":2.0,"fruit":"Peach","name":null,
                             "inner":[{"count":1},[false,3]],"price":null})",
                 basket));
    EXPECT_EQ(basket.weight, 3);
    EXPECT_EQ(basket.count, 2);
    EXPECT_EQ(basket.fruit, Fruit::Peach);
    EXPECT_EQ(basket.name, "b\"asket");
    EXPECT_TRUE(basket.active);
    ASSERT_EQ(basket.inner.size(), 2u);
    // A record given as a list takes its fields in order, so [false,3] sets active and then count.
    EXPECT_EQ(basket.inner[1].count, 3);
    EXPECT_FALSE(basket.inner[1].active);
}

TEST(RecordsTest, BrokenTextsSayWhyAndChangeNothing) {
    const std::string before = ToJson(Full());
    // A hundred levels exceed the reader's MaxDepth of 64. The text also never closes them, so the
    // depth has to be reported before the end is reached.
    const std::string deep(100, '[');
    const struct {
        std::string text, error;
    } cases[] = {{R"({"count":5,)", "broken"},
                 {"", "broken"},
                 {R"({"count":"5"})", "count"},
                 {R"({"count":1,"inner":[{"weight":{}}]})", "weight"},
                 {R"({"count":2.5})", "whole number"},
                 {R"({"fruit":"Pear"})", "Pear"},
                 {R"({"color":"red"})", "red"},
                 {R"({"labels":{"x":"y"}})", "no key"},
                 {R"({"count":-1})", "less than"},
                 {R"({"extra":)" + deep, "deep"},
                 {"7", "expected an object"},
                 {R"({"name":18446744073709551615})", "expected a text"},
                 {R"({"shelves":{"keys":["a","b"],"values":[1]}})", "2 keys and 1 values"},
                 {R"({"shelves":{"keys":["a","a"],"values":[1,2]}})", "twice"}};
    for (const auto& [text, error] : cases) {
        // Starts from a full basket each time, since a fault may come after sound fields: in the
        // first case count is 5 before the text breaks off, and the basket must still keep its old
        // count.
        Basket basket = Full();
        std::string found;
        EXPECT_FALSE(FromJson(text, basket, &found)) << text;
        EXPECT_NE(found.find(error), std::string::npos) << found;
        EXPECT_EQ(ToJson(basket), before);
    }
}

struct Stall {
    // Price has no note, yet the cases below hold it between 0 and 1000000000. Day begins at -1
    // and needs a note to allow that.
    int price = 0, day = -1;
    int64_t soldAt = 0;
    float share = 0;
    std::vector<int> crates;
    std::optional<int> discount;
    std::string name;

    // What a limit measures depends on the field: the value for day, the number of entries for
    // crates, and bytes for name. The elements of crates still keep the usual least of 0.
    static constexpr FieldNote fieldNotes[] = {{.field = "day", .least = -1, .most = 6},
                                               {.field = "crates", .most = 3},
                                               {.field = "name", .most = 5}};
};
BOOST_DESCRIBE_STRUCT(Stall, (), (price, day, soldAt, share, crates, discount, name))

TEST(RecordsTest, WhatNoFieldCanHoldIsRefusedOrCountsAsTheNearestInASavedGame) {
    // Each text is read twice: FromJson has to refuse it with the fault, FromSaved has to take the
    // nearest value. "Pêche" has six bytes and is cut to the five of "Pêch"; cutting "Pommê" at
    // five would split its last letter, so only "Pomm" remains.
    const struct {
        std::string text, fault, nearest;
    } cases[] = {
        {R"("price":-5)", "expected 0 or more in price", R"("price":0)"},
        {R"("price":3000000000)", "1000000000 at most", R"("price":1000000000)"},
        {R"("price":18446744073709551615)", "at most", R"("price":1000000000)"},
        {R"("price":1e300)", "at most", R"("price":1000000000)"},
        {R"("price":2.5)", "whole number", R"("price":2)"},
        {R"("day":-2)", "expected -1 or more in day", R"("day":-1)"},
        {R"("day":7)", "expected 6 at most in day", R"("day":6)"},
        {R"("day":2147483647)", "expected 6 at most in day", R"("day":6)"},
        {R"("soldAt":-1)", "0 or more", R"("soldAt":0)"},
        {R"("soldAt":2000000000000000000)", "at most", R"("soldAt":1000000000000000000)"},
        {R"("share":-0.5)", "0 or more", R"("share":0)"},
        {R"("crates":[1,-2])", "0 or more in crates", R"("crates":[1,0])"},
        {R"("crates":[1,2,3,4,5])", "3 entries at most in crates", R"("crates":[1,2,3])"},
        {R"("discount":-1)", "0 or more", R"("discount":0)"},
        {R"("name":"Pêche")", "5 letters at most", R"("name":"Pêch")"},
        {R"("name":"Pommê")", "5 letters at most", R"("name":"Pomm")"},
    };
    for (const auto& [text, fault, nearest] : cases) {
        Stall sent, saved;
        std::string error;
        EXPECT_FALSE(FromJson("{" + text + "}", sent, &error)) << text;
        EXPECT_NE(error.find(fault), std::string::npos) << error;
        ASSERT_TRUE(FromSaved("{" + text + "}", saved, &error)) << error;
        EXPECT_NE(ToJson(saved).find(nearest), std::string::npos) << ToJson(saved);
    }
    Stall stall;
    // NaN is neither below the least nor above the most, so comparing with the limits doesn't
    // settle it. JSON can't express it, hence the MessagePack.
    EXPECT_FALSE(FromMessagePack(ToMessagePack(Value(Value::Map{{"share", std::nan("")}})), stall));
    EXPECT_FALSE(FromSaved(R"({"price":"5"})", stall)) << "that is another kind of value";
    Basket basket;
    // 1e19 is more than an int64_t can hold. Count has no narrower limits, so the nearest value is
    // the largest of its type.
    EXPECT_TRUE(FromSaved(R"({"count":1e19})", basket));
    EXPECT_EQ(basket.count, INT64_MAX);
}

TEST(RecordsTest, TheLargestNumberOfAllSaysThatThereIsNoEnd) {
    // As a double the second spelling rounds to 2^63, one more than INT64_MAX, and the third is
    // the largest unsigned number. All three have to count as the same.
    for (const char* largest : {"9223372036854775807", "9.223372036854775807e18", "18446744073709551615"}) {
        Stall stall;
        EXPECT_TRUE(FromJson(std::string(R"({"price":2147483647,"soldAt":)") + largest + "}", stall))
            << largest;
        // Even the strict FromJson lowers this one to the limit, though it refuses 3000000000 for
        // the same field.
        EXPECT_EQ(stall.price, 1'000'000'000);
        EXPECT_EQ(stall.soldAt, 1'000'000'000'000'000'000) << largest;
        Basket basket;
        EXPECT_TRUE(FromJson(std::string(R"({"count":)") + largest + "}", basket)) << largest;
        EXPECT_EQ(basket.count, INT64_MAX) << largest;
    }
}

struct Goal {
    int tiles = 0;
    // The default of 0 lies outside the limit, so a goal is only valid when the text gives its
    // tiles.
    static constexpr FieldNote fieldNotes[] = {{.field = "tiles", .least = 1}};
};
BOOST_DESCRIBE_STRUCT(Goal, (), (tiles))

TEST(RecordsTest, WhatMustBeSomethingCantBeLeftOut) {
    std::vector<Goal> goals;
    std::string error;
    EXPECT_TRUE(FromJson(R"([{"tiles":1}])", goals));
    EXPECT_FALSE(FromJson("[{\"tiles\":1},\n{}]", goals, &error));
    EXPECT_EQ(error, "expected 1 or more in tiles, line 2");
}

/// For settings that have no replacement: a single mistake once kept the whole game from starting.
TEST(RecordsTest, ASlipCostsItsOwnFieldOnly) {
    // Each value differs from the default in Basket, so finding it afterwards proves that it was
    // read.
    const std::map<std::string, std::string> sound = {{"active", "false"},
                                                      {"count", "3"},
                                                      {"fruit", "1"},
                                                      {"name", "\"full\""},
                                                      {"inner", "[{\"count\":4}]"}};
    for (const auto& [slip, value] : sound) {
        for (const char* wrong : {"{}", "[3]", "\"x\"", "-0.5"}) {
            std::string text;
            for (const auto& [key, right] : sound)
                text += (text.empty() ? "{\"" : ",\n\"") + key + "\": " + (key == slip ? wrong : right);
            Basket basket, strict;
            std::string fault;
            ASSERT_TRUE(ReadEachField(text + "}", TypeOf<Basket>(), &basket, &fault));
            // Not every value in the list is wrong for every field: "x" is a sound name. The
            // strict reading decides whether a fault is due.
            EXPECT_EQ(fault.empty(), FromJson(text + "}", strict)) << text;
            // Each check excuses only the field with the slip; the others must have their values
            // from the text.
            EXPECT_TRUE(slip == "active" || !basket.active) << text;
            EXPECT_TRUE(slip == "count" || basket.count == 3) << text;
            EXPECT_TRUE(slip == "fruit" || basket.fruit == Fruit::Peach) << text;
            EXPECT_TRUE(slip == "name" || basket.name == "full") << text;
            EXPECT_TRUE(slip == "inner" || (basket.inner.size() == 1 && basket.inner[0].count == 4)) << text;
        }
    }
    std::string fault;
    Basket basket;
    FromJson("{\n\"name\": \"x\",\n\"count\": []\n}", basket, &fault);
    EXPECT_TRUE(fault.ends_with("line 3")) << fault;
    // Broken syntax leaves no fields to read one by one, so the whole reading fails.
    EXPECT_FALSE(ReadEachField("{", TypeOf<Basket>(), &basket, &fault));
}

struct Delivery {
    // A fault inside an entry drops that entry only, and the list goes on with the next.
    std::optional<EntryByEntry<Basket>> baskets;
    // Comes after the list in the text, so it shows that reading finds its way out again.
    int from = 0;
};
BOOST_DESCRIBE_STRUCT(Delivery, (), (baskets, from))

TEST(RecordsTest, WhatCantBeReadCostsOnlyItsEntry) {
    const LogRecorder log;
    for (const char* wrong :
         {R"({"count":"5"})", R"({"inner":[{"inner":[{"name":{"a":[1]}},{}]},{"count":3}]})",
          R"({"labels":{"x":[{}]}})", R"({"count":-1,"name":"x"})", R"("basket")", "[[1]]",
          R"({"fruit":"Pear","inner":[{}]})"}) {
        SCOPED_TRACE(wrong);
        // The bad entry lies between two sound ones, and the last has an inner basket to show that
        // nesting is still followed correctly after the skip.
        const std::string text = R"({"baskets":[{"count":1},)" + std::string(wrong) +
                                 R"(,{"count":2,"inner":[{"count":8}]}],"from":4})";
        // A Delivery would lose the bad entry, so a Value carries it unchanged into MessagePack.
        Value sent;
        ASSERT_TRUE(FromJson(text, sent));
        Delivery fromJson, fromPack;
        ASSERT_TRUE(FromJson(text, fromJson));
        ASSERT_TRUE(FromMessagePack(ToMessagePack(sent), fromPack));
        for (const Delivery& delivery : {fromJson, fromPack}) {
            EXPECT_EQ(delivery.from, 4);
            ASSERT_EQ(delivery.baskets->size(), 2u);
            EXPECT_EQ(delivery.baskets->front().count, 1);
            EXPECT_EQ(delivery.baskets->back().inner.front().count, 8);
        }
    }
    // Seven bad entries in two formats make 14 errors: one for each entry dropped, however deep
    // the fault lies.
    EXPECT_EQ(log.Count(LogType::Error), 14);
    Delivery delivery;
    EXPECT_FALSE(FromJson(R"({"baskets":[{}],"from":"here"})", delivery)) << "that is no entry";
    // A text that breaks off fails as a whole, even if it does so within an entry.
    EXPECT_FALSE(FromJson(R"({"baskets":[{"count":"5")", delivery));
}

TEST(RecordsTest, ATimeThatAMachineHasCalculatedMayHaveAFraction) {
    Basket basket;
    // The fraction is dropped, not rounded up. Below, 1e30 fails because no int64_t can hold it,
    // and an enum takes no fraction at all.
    EXPECT_TRUE(FromMessagePack(ToMessagePack(Value(Value::Map{{"count", 1798207297031.5}})), basket));
    EXPECT_EQ(basket.count, 1798207297031);
    EXPECT_FALSE(FromMessagePack(ToMessagePack(Value(Value::Map{{"count", 1e30}})), basket));
    EXPECT_FALSE(FromMessagePack(ToMessagePack(Value(Value::Map{{"fruit", 1.5}})), basket));
}

TEST(RecordsTest, CutAndForeignMessagePackFails) {
    const std::string whole = ToMessagePack(Full());
    // Tries every shorter beginning, the empty one included, so a cut at any byte has to be
    // noticed.
    for (size_t length = 0; length < whole.size(); ++length) {
        Basket basket;
        EXPECT_FALSE(FromMessagePack(whole.substr(0, length), basket)) << length;
    }
    Basket basket;
    // These are plain C strings that end at their first zero byte, so a sample containing one
    // would be cut there.
    for (const char* bytes : {"\xdf\xff\xff\xff\xff", "\xdb\xff\xff\xff\xffx", "\xc1", "\x91\xa1x"}) {
        EXPECT_FALSE(FromMessagePack(bytes, basket));
    }
}

struct Diary : OpenRecord<Diary> {
    int day = 1;
};
BOOST_DESCRIBE_STRUCT(Diary, (), (day))

struct Weather {
    std::string morning = "fog";
    // Left out of the text while empty, which is why the first expectation below has no rain.
    std::optional<int> rain;
};
BOOST_DESCRIBE_STRUCT(Weather, (), (morning, rain))

struct Meals {
    std::vector<std::string> meals;
};
BOOST_DESCRIBE_STRUCT(Meals, (), (meals))

TEST(RecordsTest, AnOpenRecordHasItsPartsAndKeepsUnknownKeys) {
    constexpr char text[] = R"({"meals":["rice"],"guests":{"Mio":[1,2.5]},"day":3,"rain":4,"moon":null})";
    Diary diary;
    // Both parts are written with their defaults before anything has asked for them.
    EXPECT_EQ(ToJson(diary), R"({"day":1,"morning":"fog","meals":[]})");
    // This reference is taken before reading and used afterwards, so a successful reading has to
    // fill the part in place and not replace it.
    const Weather& weather = diary.Part<Weather>();
    // The second reading must not add to the first: there is still one meal, and each unknown key
    // appears once.
    for (int time = 0; time < 2; ++time) ASSERT_TRUE(FromJson(text, diary));
    EXPECT_EQ(weather.rain, 4);
    EXPECT_EQ(diary.Part<Meals>().meals.size(), 1u);
    // The order is own fields, parts, then unknown keys, whatever the order in the text was. An
    // unknown null is kept too.
    EXPECT_EQ(ToJson(diary),
              R"({"day":3,"morning":"fog","rain":4,"meals":["rice"],"guests":{"Mio":[1,2.5]},"moon":null})");

    Diary fromPack;
    ASSERT_TRUE(FromMessagePack(ToMessagePack(diary), fromPack));
    EXPECT_EQ(ToJson(fromPack), ToJson(diary));

    // A copy has parts of its own, so the change to the morning below must not show in it.
    const Diary before = diary;
    diary.Part<Weather>().morning = "sun";
    EXPECT_EQ(before.Part<Weather>().morning, "fog");
    // The fault comes last, after day and meals, and neither may have changed.
    EXPECT_FALSE(FromJson(R"({"day":9,"meals":["soup"],"rain":"much"})", diary));
    EXPECT_EQ(diary.day, 3);
    EXPECT_EQ(diary.Part<Meals>().meals[0], "rice");
}

TEST(RecordsTest, BrokenCharactersDoNotSpoilTheText) {
    // Each broken byte becomes one replacement character, so a character cut after two bytes gives
    // two. The literal with "b" is split because b is a hex digit and would otherwise join the
    // escape.
    const struct {
        std::string given, kept;
    } cases[] = {{"é€😀", "é€😀"},
                 {"a\xff"
                  "b",
                  "a\uFFFD"
                  "b"},
                 {"cut \xe2\x82", "cut \uFFFD\uFFFD"},
                 {"\xed\xa0\x80", "\uFFFD\uFFFD\uFFFD"},
                 {"\xc0\x80\xf4\x90\x80\x80", "\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD"}};
    for (const auto& [given, kept] : cases) {
        Basket basket, read;
        basket.name = given;
        ASSERT_TRUE(FromJson(ToJson(basket), read));
        EXPECT_EQ(read.name, kept);
    }
}

TEST(RecordsTest, LargeTextsAreReadInLinearTime) {
    // An empty pair of brackets asks for an array of 8000 bytes. One wing has 901 of them, about
    // 7.2 million bytes, and eleven wings come to about 79 million, beyond the 64 MiB of
    // MaxElementBytes, from a text of some 30 kilobytes. No wing exceeds the limit alone, so the
    // sum must run through the whole text.
    std::vector<std::vector<std::array<int64_t, 1000>>> halls;
    std::string wing = "[";
    for (int i = 0; i < 900; ++i) wing += "[],";
    wing += "[]]";
    std::string greedy = "[";
    for (int i = 0; i < 10; ++i) greedy += wing + ",";
    std::string error;
    EXPECT_FALSE(FromJson(greedy + wing + "]", halls, &error));
    EXPECT_NE(error.find("too much"), std::string::npos) << error;

    // Ten times as many keys take about ten times as long; if each were looked for among those before it, it
    // would be a hundred times.
    const auto timeFor = [](int keys) {
        std::string wide = "{";
        for (int i = 0; i < keys; ++i) wide += "\"" + std::to_string(i) + "\":1,";
        // The key 7 has already come with 1, so this also checks that the later of two equal keys
        // wins.
        wide += R"("7":2})";
        std::clock_t best = std::numeric_limits<std::clock_t>::max();
        for (int i = 0; i < 4; ++i) {  // the first time, memory has to be fetched
            const std::clock_t start = std::clock();
            Value value;
            EXPECT_TRUE(FromJson(wide, value));
            EXPECT_EQ(value.Find("7")->Number(), 2);
            best = std::min(best, std::clock() - start);
        }
        return best;
    };
    // Linear reading gives a ratio of about 10 and quadratic about 100; 40 lies between them and
    // leaves room for uneven timing.
    EXPECT_LT(timeFor(20'000), 40 * timeFor(2'000));
}

}  // namespace
}  // namespace vantrel
