#pragma once

#include <filesystem>
#include <string_view>

namespace vantrel {

// What is known when the game crashes: who played, and the last lines of the log. It lies in a file until the
// next crash.

/// From now on a crash is written there. Whoever already watches for crashes goes on doing so.
void ReportCrashesTo(const std::filesystem::path& file);
void SetCrashReportUser(std::string_view userId);
/// From any thread. Only the last 32 KiB are kept.
void AddToCrashReport(std::string_view line);

}  // namespace vantrel
