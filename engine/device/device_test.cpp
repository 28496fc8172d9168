#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>

#include "engine/device/crash_report.h"
#include "engine/device/machine.h"
#include "engine/storage/files.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

TEST(CrashReportTest, TellsWhoPlayedAndWhatHappenedLast) {
    const TempFolder folder;
    const auto file = folder.path / "crash.txt";
    const auto crash = [&](int lines) {
        ReportCrashesTo(file);
        SetCrashReportUser("player 7");
        for (int i = 1; i <= lines; ++i) AddToCrashReport("line " + std::to_string(i));
        std::abort();
    };
    EXPECT_EXIT(crash(2), testing::KilledBySignal(SIGABRT), "");
    EXPECT_EQ(ReadFile(file), "player 7\nline 1\nline 2\n");

    EXPECT_EXIT(crash(10'000), testing::KilledBySignal(SIGABRT), "");
    const std::string report = ReadFile(file).value_or("");
    EXPECT_EQ(report.size(), std::string("player 7\n").size() + (32 << 10));
    EXPECT_TRUE(report.ends_with("\nline 9999\nline 10000\n"));
    EXPECT_NE(report.find("\nline 8000\n"), std::string::npos);
}

TEST(MachineTest, TabletsAreLargeAndNotLong) {
    const struct {
        Vec2 pixels;
        float inches;
        bool isTablet;
    } cases[] = {{{1080, 1920}, 6, false}, {{1080, 1920}, 7, true},    {{1080, 2340}, 7, false},
                 {{2400, 1080}, 7, false}, {{2048, 1536}, 7.9f, true}, {{0, 0}, 1, false}};
    for (const auto& [pixels, inches, isTablet] : cases)
        EXPECT_EQ(IsTablet(pixels, std::hypot(pixels.x, pixels.y) / inches), isTablet)
            << pixels.x << " x " << pixels.y << ", " << inches;
}

}  // namespace
}  // namespace vantrel
