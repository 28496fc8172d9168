#pragma once

#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/log.h"
#include "engine/base/thread_injector.h"
#include "framework/core/base_service.h"

namespace vantrel {

struct LoggerConfig : BaseServiceConfig {
    int LogHistoryRecordsCount = 20;
    bool IncludeLogHistory = false;
    bool EnablesLogs = true;
    bool TrackAllLogs = true;  ///< off, only errors and exceptions are taken from the engine's log
};
BOOST_DESCRIBE_STRUCT(LoggerConfig, (BaseServiceConfig),
                      (LogHistoryRecordsCount, IncludeLogHistory, EnablesLogs, TrackAllLogs))

struct CommonLoggerConfig : BaseCommonServiceConfig {
    std::vector<std::string> AutoSplitErrorLogMeta;  ///< beginnings of messages that become the whole message
};
BOOST_DESCRIBE_STRUCT(CommonLoggerConfig, (BaseCommonServiceConfig), (AutoSplitErrorLogMeta))

/// Gathers everything that is logged and passes each line on once: to log files, to error reports. With logs
/// enabled all of it comes through the engine's log, without them only errors and plain lines come, from the
/// facade.
class LoggerService : public ConfiguredService<LoggerConfig> {
public:
    struct LogInfo {
        std::string message, stackTrace, metaData, category;
        LogType type = LogType::Log;
    };
    using History = std::vector<std::string>;  ///< newest first; the lines before this one

    explicit LoggerService(ThreadInjector& mainThread) : _mainThread(mainThread) {}

    Event<const LogInfo&> OnLogReceivedEvent;  ///< warnings and plain lines
    Event<const LogInfo&, const History&> OnLogErrorReceivedEvent, OnLogExceptionReceivedEvent;

    const History& GetLogHistory() const { return _logHistory; }
    static std::string GetLogTypeName(LogType type);

    void Dispose() override;

protected:
    void Initialize() override;

private:
    void ProcessLog(LogInfo entry);
    void SplitByPrefix(LogInfo& entry) const;

    ThreadInjector& _mainThread;
    bool _sendAllLogs = false;
    const CommonLoggerConfig* _common = nullptr;
    History _logHistory;
    std::shared_ptr<bool> _isAlive =
        std::make_shared<bool>(true);  ///< for lines still on their way from other threads
};

}  // namespace vantrel
