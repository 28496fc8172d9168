/*
 * Follows a line from the Debugger facade through LoggerService to its events and on into the log
 * file. The fixture notes the plain lines and errors it hears as text in `seen`, with the size of
 * the history behind an error, and the tests compare that text. Start injects a logger with the
 * given config, Seen fetches what was heard. The last test adds FileLoggerService with a temporary
 * folder and a set clock.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/device/device.h"
#include "engine/storage/files.h"
#include "framework/core/debugger.h"
#include "framework/flow/ab_testing_service.h"
#include "framework/log/file_logger_service.h"
#include "framework/log/logger_service.h"
#include "test_support/core_services.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

class LogTest : public testing::Test {
protected:
    LogTest() {
        core.services.Inject<ABTestingService>(std::make_shared<ABTestingService>(core.preferences));
    }

    LoggerService& Start(const std::string& config) {
        // The configs have to be there before the service, which reads them in Initialize.
        core.assets.data["config/production/LoggerConfig"] = config;
        core.assets.data["config/Common/CommonLoggerConfig"] = R"({"AutoSplitErrorLogMeta":["Bad level: "]})";
        auto& logger = core.services.Inject<LoggerService>(std::make_shared<LoggerService>(mainThread));
        kept.push_back(logger.OnLogReceivedEvent.Add(
            [this](const auto& e) { seen += "log(" + e.message + "|" + e.metaData + ")"; }));
        kept.push_back(logger.OnLogErrorReceivedEvent.Add([this](const auto& e, const auto& history) {
            seen += "error(" + e.message + "|" + e.metaData + ")" + std::to_string(history.size());
        }));
        return logger;
    }
    std::string Seen() {
        // Lines from other threads wait here until they are run; then `seen` is emptied, so the
        // next check gets only what is new.
        mainThread.InvokeFromMainThread();
        return std::exchange(seen, {});
    }

    ThreadInjector mainThread;
    CoreServices core;
    Subscriptions kept;
    std::string seen;
};

TEST_F(LogTest, EachLineIsPassedOnOnce) {
    Start(R"({"IncludeLogHistory":true,"LogHistoryRecordsCount":3})");
    Debugger::LogError("broken", "x", "kind");
    EXPECT_EQ(Seen(), "error(broken\nx|)0") << "what fails in another place is another fault";
    Debugger::Log("fine", "y");
    // Holds only with send_all_logs off; with it on, this line would come as an error.
    EXPECT_EQ(Seen(), "log(fine|y)");
    Debugger::LogError("Bad level: 7", "z");
    // The detail "z" joins the message first, then the known beginning is split off, which leaves
    // "7\nz" as metadata. The 2 are the lines before this one.
    EXPECT_EQ(Seen(), "error(Bad level: |7\nz)2");
    core.services.DisposeAllServices();
    Debugger::LogError("late");
    EXPECT_EQ(Seen(), "");
}

TEST_F(LogTest, WithLogsDisabledOnlyTheFacadeSpeaks) {
    Start(R"({"EnablesLogs":false})");
    Debugger::LogError("broken", "x");
    Debugger::LogWarning("odd");
    // The facade's way keeps the details apart from the message, and the logger subscribes to no
    // warnings there.
    EXPECT_EQ(Seen(), "error(broken|x)0");
    core.services.DisposeAllServices();
}

TEST_F(LogTest, OneFileForEachLaunch) {
    const TempFolder folder;
    const Device device({folder.path, {}}, {});
    core.assets.data["config/production/FileLoggerConfig"] = R"({"_logFilesListCount":2})";
    WriteFile(folder.path / "Logs/01.02.2020 10-00-00_logs.txt", "old");
    WriteFile(folder.path / "Logs/01.01.2021 10-00-00_logs.txt", "newer");
    core.clock.SetUtc(UtcTime(std::chrono::seconds(1706069888)));
    Start("{}");
    // Has to follow the logger, without which it would open no file.
    auto& files =
        core.services.Inject<FileLoggerService>(std::make_shared<FileLoggerService>(device, core.clock));
    Debugger::LogError("broken");
    Seen();
    // The limit of 2 shortens the list and deletes nothing.
    EXPECT_TRUE(std::filesystem::exists(folder.path / "Logs/01.02.2020 10-00-00_logs.txt"));
    const auto list = files.GetLogFiles();
    ASSERT_EQ(list.size(), 2u);
    EXPECT_EQ(list[0].filename(), "24.01.2024 04-18-08_logs.txt");
    EXPECT_EQ(files.GetLogFileData(list[1]), "newer");
    const std::string written = *files.GetLogFileData(list[0]);
    EXPECT_NE(written.find("[1]  [04:18:08]  [Error]\nbroken\n"), std::string::npos);
    // Header, entry and message make six line breaks, so more than ten take a stack trace of
    // several lines.
    EXPECT_GT(std::ranges::count(written, '\n'), 10) << "no stack trace: " << written;
    EXPECT_FALSE(files.GetLogFileData("/etc/hostname"));
    files.ClearAllLogs();
    EXPECT_EQ(files.GetLogFiles().size(), 1u);
    core.services.DisposeAllServices();
}

}  // namespace
}  // namespace vantrel
