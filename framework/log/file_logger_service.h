#pragma once

#include <filesystem>
#include <fstream>
#include <optional>
#include <string>
#include <vector>

#include "framework/core/base_service.h"
#include "framework/log/logger_service.h"

namespace vantrel {

class Clock;
class Device;

struct FileLoggerConfig : BaseServiceConfig {
    int _logFilesListCount = 50;  ///< so many are listed, the latest
};
BOOST_DESCRIBE_STRUCT(FileLoggerConfig, (BaseServiceConfig), (_logFilesListCount))

/// Writes one text file for each launch into the folder Logs, for whoever has to find out what went wrong.
/// They stay until somebody clears them.
class FileLoggerService : public ConfiguredService<FileLoggerConfig> {
public:
    FileLoggerService(const Device& device, const Clock& clock);

    /// The files of all launches, the newest first.
    std::vector<std::filesystem::path> GetLogFiles() const;
    /// The text of a file, which must be one of the log folder.
    std::optional<std::string> GetLogFileData(const std::filesystem::path& file) const;
    /// Deletes all files but the one that is being written.
    void ClearAllLogs();

    void Dispose() override;

protected:
    void Initialize() override;

private:
    std::vector<std::filesystem::path> AllFiles() const;  ///< newest first
    bool CreateFile();
    void WriteLog(const LoggerService::LogInfo& entry);

    const Device& _device;
    const Clock& _clock;
    const std::filesystem::path _logFolderPath;
    std::filesystem::path _currentLogPath;
    std::ofstream _writer;
    int _logId = 0;
};

}  // namespace vantrel
