#include "framework/content/content_schema.h"

#include <gtest/gtest.h>

#include "engine/views/component_registry.h"

namespace vantrel {
namespace {

struct Wage {
    int coins = 0;
};
BOOST_DESCRIBE_STRUCT(Wage, (), (coins))

struct Task {
    Wage reward;
};
BOOST_DESCRIBE_STRUCT(Task, (), (reward))

struct RenamedWage {
    int coins = 0;
};
BOOST_DESCRIBE_STRUCT(RenamedWage, (), (coins))

struct ARenamedTask {
    RenamedWage reward;
};
BOOST_DESCRIBE_STRUCT(ARenamedTask, (), (reward))

struct ChangedTask {
    Wage price;
};
BOOST_DESCRIBE_STRUCT(ChangedTask, (), (price))

TEST(ContentSchemaTest, OnlyWhatFilesBearCounts) {
    const auto hashWith = [](TypeGetter record) {
        ContentRecords().insert(record);
        const std::string hash = SchemaHash(ComponentRegistry());
        ContentRecords().erase(record);
        return hash;
    };
    const std::string hash = hashWith(&TypeOf<Task>);
    EXPECT_EQ(hashWith(&TypeOf<ARenamedTask>), hash);
    EXPECT_NE(hashWith(&TypeOf<ChangedTask>), hash);
}

}  // namespace
}  // namespace vantrel
