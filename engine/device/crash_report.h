#pragma once

#include <filesystem>
#include <string_view>

namespace vantrel {

// What is known when the game crashes: who played, and the last lines of the log. It lies in a file until the
// next crash.

/// Writes crashes into this file from now on. A signal that has a handler already, such as a checker's, keeps
/// it.
void ReportCrashesTo(const std::filesystem::path& file);
void SetCrashReportUser(std::string_view userId);
/// Adds a line to the report, from any thread. Only the last 32 KiB are kept.
void AddToCrashReport(std::string_view line);

}  // namespace vantrel
