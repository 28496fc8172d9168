/*
 * Writes what LoggerService passes on to a text file named after its start in UTC, and lists,
 * reads and clears such files. Initialize needs the logger and a writable file; without either it
 * listens to nothing. WriteLog flushes after an entry, so GetLogFileData can read the current file
 * while it is still open. The listing takes a launch's time from the file name, not from the file
 * system.
 */
#include "framework/log/file_logger_service.h"

#include <algorithm>
#include <ctime>

#include "engine/base/clock.h"
#include "engine/device/device.h"
#include "engine/storage/files.h"
#include "framework/core/debugger.h"

namespace vantrel {

namespace {

// Serves to write the names and to read them back in LaunchOf, so after a change here files with
// the former names would count as new.
constexpr char DateAndTimeFormat[] = "%d.%m.%Y %H-%M-%S";

std::string Format(UtcTime time, const char* format) {
    const std::time_t seconds =
        std::chrono::system_clock::to_time_t(std::chrono::time_point_cast<std::chrono::seconds>(time));
    std::tm parts{};
    gmtime_r(&seconds, &parts);
    char text[64];
    return std::string(text, std::strftime(text, sizeof text, format, &parts));
}

/// The launch that a file's name tells of; files with other names count as new.
std::time_t LaunchOf(const std::filesystem::path& file) {
    std::tm parts{};
    // strptime stops behind the seconds and leaves "_logs.txt" alone; timegm reads the parts as
    // UTC, as gmtime_r made them.
    return strptime(file.filename().c_str(), DateAndTimeFormat, &parts) ? timegm(&parts) : std::time(nullptr);
}

}  // namespace

FileLoggerService::FileLoggerService(const Device& device, const Clock& clock)
    : _device(device), _clock(clock), _logFolderPath(device.DataFolder() / "Logs") {}

void FileLoggerService::Initialize() {
    auto* logger = GetService<LoggerService>();
    if (!logger || !CreateFile()) return;
    Listen(logger->OnLogReceivedEvent, [this](const auto& entry) { WriteLog(entry); });
    Listen(logger->OnLogErrorReceivedEvent, [this](const auto& entry, const auto&) { WriteLog(entry); });
    Listen(logger->OnLogExceptionReceivedEvent, [this](const auto& entry, const auto&) { WriteLog(entry); });
}

bool FileLoggerService::CreateFile() {
    std::error_code error;
    std::filesystem::create_directories(_logFolderPath, error);
    const UtcTime now = _clock.UtcNow();
    _currentLogPath = _logFolderPath / (Format(now, DateAndTimeFormat) + "_logs.txt");
    // Appending keeps what is there when two launches fall into the same second and share a name.
    _writer.open(_currentLogPath, std::ios::app);
    if (!_writer) {
        Debugger::LogException(
            std::runtime_error("the log file can't be written: " + _currentLogPath.string()));
        return false;
    }
    _writer << "======§=== Log for " << _device.ApplicationIdentifier() << "(" << _device.ApplicationVersion()
            << ") Date: " << Format(now, "%m/%d/%Y") << " started: " << Format(now, "%H:%M")
            << " =========\n\n\n"
            << std::flush;
    return true;
}

void FileLoggerService::WriteLog(const LoggerService::LogInfo& entry) {
    _writer << "[" << ++_logId << "]  [" << Format(_clock.UtcNow(), "%H:%M:%S") << "]  ["
            << LoggerService::GetLogTypeName(entry.type) << "]\n";
    for (const std::string* part : {&entry.message, &entry.metaData, &entry.stackTrace}) {
        if (!part->empty()) _writer << *part << "\n";
    }
    _writer << std::endl;
}

std::vector<std::filesystem::path> FileLoggerService::AllFiles() const {
    std::error_code error;
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator(_logFolderPath, error))
        files.push_back(entry.path());
    // The day comes first in the names, so they can't be compared as text: "01.02.2020" would pass
    // for later than "01.01.2021".
    std::ranges::stable_sort(files, [](const auto& a, const auto& b) { return LaunchOf(a) > LaunchOf(b); });
    return files;
}

std::vector<std::filesystem::path> FileLoggerService::GetLogFiles() const {
    std::error_code error;
    std::filesystem::create_directories(_logFolderPath, error);
    std::vector<std::filesystem::path> files = AllFiles();
    // Clamped before the cast, or a negative count would turn into a huge one. The list is sorted,
    // so the cut takes the oldest.
    const auto most = static_cast<size_t>(std::max(GetConfig() ? GetConfig()->_logFilesListCount : 50, 0));
    if (files.size() > most) files.resize(most);
    return files;
}

std::optional<std::string> FileLoggerService::GetLogFileData(const std::filesystem::path& file) const {
    // Compares the paths as written: a file in a subfolder is refused, and so is another spelling
    // of the same folder.
    if (file.parent_path() != _logFolderPath) return std::nullopt;
    return ReadFile(file);
}

void FileLoggerService::ClearAllLogs() {
    std::error_code error;
    // Goes through AllFiles, not GetLogFiles, so those beyond the listing limit go too. A file
    // that can't be removed is passed over.
    for (const auto& file : AllFiles()) {
        if (file != _currentLogPath) std::filesystem::remove(file, error);
    }
}

void FileLoggerService::Dispose() {
    _writer.close();
    BaseService::Dispose();
}

}  // namespace vantrel
