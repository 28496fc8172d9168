/*
 * Takes lines from the engine's log and from the Debugger facade, brings them to the main thread
 * and raises them as events. The sources share one function, `take`, which leads to ProcessLog
 * directly or through the ThreadInjector. There SplitByPrefix shortens the messages of faults, the
 * type and the send_all_logs flag choose the event, and the history grows last.
 */
#include "framework/log/logger_service.h"

#include <utility>

#include "framework/core/debugger.h"
#include "framework/flow/ab_testing_service.h"

namespace vantrel {

std::string LoggerService::GetLogTypeName(LogType type) {
    // Indexed by the value of LogType, so the order has to follow that enum.
    static constexpr const char* names[] = {"Error", "Assert", "Warning", "Log", "Exception"};
    const auto index = static_cast<size_t>(type);
    return index < std::size(names) ? names[index] : "Unknown";
}

void LoggerService::Initialize() {
    if (const auto* flags = GetService<ABTestingService>())
        _sendAllLogs = flags->FlagEnabled("send_all_logs", true);
    Debugger::IsEnableLogs = Config().EnablesLogs;
    _common = Configs()->GetConfig<CommonLoggerConfig>();

    // Other threads log at any time, even while this service ends: only the main thread may touch it.
    const auto take = [this, isAlive = _isAlive, &mainThread = _mainThread](LogInfo entry) {
        if (mainThread.IsCurrent()) return ProcessLog(std::move(entry));
        mainThread.Execute([this, isAlive, entry = std::move(entry)] {
            // Looked at when the line's turn comes, not when it was queued; the shared flag
            // outlives the service, `this` may not.
            if (*isAlive) ProcessLog(entry);
        });
    };
    SetLogListener([take, all = Config().TrackAllLogs](const LogLine& line) {
        const bool isFault = line.type == LogType::Error || line.type == LogType::Exception;
        if (!isFault && !all) return;
        // LogLine holds views, and the entry may have to wait for the main thread, so the text is
        // copied now.
        LogInfo entry{std::string(line.message), std::string(line.stackTrace), std::string(line.metaData),
                      std::string(line.category), line.type};
        if (isFault) {
            // The details join the message, so that faults with different details count as different ones.
            if (!entry.metaData.empty()) entry.message += "\n" + std::exchange(entry.metaData, {});
            entry.category.clear();
        }
        take(std::move(entry));
    });
    Listen(Debugger::OnLogReceived, [this, take](std::string_view message, std::string_view metaData) {
        // With TrackAllLogs off the listener above drops plain lines, so they still have to be
        // passed on from here.
        if (Debugger::IsEnableLogs && Config().TrackAllLogs) return;  // the engine's log brings it
        take({std::string(message), {}, std::string(metaData), {}, LogType::Log});
    });
    Listen(Debugger::OnErrorReceived,
           [take](std::string_view message, std::string_view metaData, std::string_view category) {
               take({std::string(message), {}, std::string(metaData), std::string(category), LogType::Error});
           });
    Listen(Debugger::OnExceptionReceived,
           [take](const std::exception& failure, std::string_view metaData, std::string_view category) {
               take({failure.what(), {}, std::string(metaData), std::string(category), LogType::Error});
           });
}

void LoggerService::SplitByPrefix(LogInfo& entry) const {
    if (!_common || (entry.type != LogType::Error && entry.type != LogType::Exception)) return;
    // The first match wins, so a longer beginning must stand before a shorter one that it starts
    // with.
    for (const std::string& prefix : _common->AutoSplitErrorLogMeta) {
        if (!entry.message.starts_with(prefix)) continue;
        entry.metaData += entry.message.substr(prefix.size());
        entry.message = prefix;
        return;
    }
}

void LoggerService::ProcessLog(LogInfo entry) {
    // The history keeps the message as it was before the split.
    const std::string received = entry.message;
    SplitByPrefix(entry);
    const bool isPlain = entry.type == LogType::Warning || entry.type == LogType::Log;
    if (isPlain && !_sendAllLogs) {
        OnLogReceivedEvent.Raise(entry);
    } else if (_sendAllLogs || entry.type == LogType::Error) {
        // With the flag on, plain lines arrive here too. The history doesn't hold the current line
        // yet.
        OnLogErrorReceivedEvent.Raise(entry, _logHistory);
    } else if (entry.type == LogType::Exception) {
        OnLogExceptionReceivedEvent.Raise(entry, _logHistory);
    }
    if (!Config().IncludeLogHistory) return;
    _logHistory.insert(_logHistory.begin(), received);
    // A limit of 3 keeps two lines, which make three with the next one; 0 would give -1 and is
    // raised to none.
    const auto most = static_cast<size_t>(std::max(Config().LogHistoryRecordsCount - 1, 0));
    if (_logHistory.size() > most) _logHistory.resize(most);
}

void LoggerService::Dispose() {
    *_isAlive = false;
    // Queued lines are stopped by the flag above; this stops new ones from the engine's log before
    // the events are emptied.
    SetLogListener({});
    OnLogReceivedEvent.Clear();
    OnLogErrorReceivedEvent.Clear();
    OnLogExceptionReceivedEvent.Clear();
    BaseService::Dispose();
}

}  // namespace vantrel
