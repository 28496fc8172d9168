/*
 * Feeds one mixed command line to the parser and checks each kind of lookup on it, then checks
 * that a repeated key makes Initialize fail.
 */
#include "framework/core/command_line_args_utils.h"

#include <gtest/gtest.h>

namespace vantrel {
namespace {

enum class Spot { Garden = 1, Pond = 2 };
BOOST_DESCRIBE_ENUM(Spot, Garden, Pond)

TEST(CommandLineArgsTest, PairsKeysWithTheirValues) {
    CommandLineArgsUtils args;
    ASSERT_TRUE(args.Initialize({"game", "-env", "qa", "-fast", "-level", "12", "-loud", "TRUE", "-at",
                                 "pond", "-end"})
                    .Success());
    std::string value;
    EXPECT_TRUE(args.TryGetStringValue("env", value));
    EXPECT_EQ(value, "qa");
    // Another dashed token follows -fast, so it is a key without a value and the lookup answers
    // false; -end, standing last, has none either.
    EXPECT_FALSE(args.TryGetStringValue("fast", value));
    EXPECT_EQ(args.GetIntNumber("level"), 12);
    EXPECT_TRUE(args.GetBoolValue("loud"));
    EXPECT_FALSE(args.GetBoolValue("end"));
    EXPECT_EQ(args.GetEnumValue<Spot>("at"), Spot::Pond);
    EXPECT_ANY_THROW(args.GetEnumValue<Spot>("env"));
    EXPECT_ANY_THROW(args.GetIntNumber("env"));
    EXPECT_ANY_THROW(args.GetStringValue("end"));
    EXPECT_TRUE(args.Initialize({"-a", "1", "-a", "2"}).Failed());
}

}  // namespace
}  // namespace vantrel
