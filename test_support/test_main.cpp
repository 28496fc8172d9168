#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/base/log.h"
#include "framework/core/debugger.h"

namespace {

/// What one test has switched on does not stay on for the next.
class Between : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { vantrel::Debugger::IsEnableLogs = false; }
};

}  // namespace

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    setenv("TZ", "UTC0", 1);  // or the day of a time in a test would depend on where it runs
    testing::UnitTest::GetInstance()->listeners().Append(new Between);
    vantrel::SetConsole(vantrel::ConsoleLog::Nothing);
    return RUN_ALL_TESTS();
}
