#include "engine/device/link_value.h"

#include <gtest/gtest.h>

namespace vantrel {
namespace {

TEST(LinkValueTest, ReadsWhatStandsBehindTheQuestionMark) {
    const struct {
        const char *address, *value;
    } cases[] = {
        {"", ""},
        {"vantrel://invite", ""},
        {"vantrel://invite?", ""},
        {"vantrel://invite?name", ""},
        {"vantrel://invite?name=", ""},
        {"vantrel://invite?name=abc", "abc"},
        {"vantrel://invite?other=1&name=abc#name=z", "abc"},
        {"vantrel://invite?name=a%20b%26c%3D1&other=2", "a b&c=1"},
        {"vantrel://invite?&&n%61me=a+b&name=c", "a b,c"},
        {"vantrel://invite?name=100%&Name=1", "100%"},
        {"vantrel://invite?name=%4&x=%", "%4"},
        {"vantrel://invite?name=%+4%-1", "% 4%-1"},
        {"vantrel://name=abc", ""},
        {"vantrel://invite?other=1%26name=abc", "abc"},
        {"vantrel://invite%3Fname%3Da%2526b%26other%3D1", "a&b"},
    };
    for (const auto& c : cases) EXPECT_EQ(LinkValue(c.address, "name"), c.value) << c.address;
}

TEST(LinkValueTest, OnlyWholeLinksOpenTheGame) {
    EXPECT_TRUE(IsDeepLink("vantrel://"));
    EXPECT_TRUE(IsDeepLink("vantrel://invite?name=K\u00e4the Koi"));
    for (const std::string& odd :
         {std::string(), std::string("--data"), std::string("/etc/passwd"), std::string("https://vantrel://"),
          std::string("vantrel://a\n--data"), "vantrel://" + std::string(3000, 'x')})
        EXPECT_FALSE(IsDeepLink(odd)) << odd;
}

}  // namespace
}  // namespace vantrel
