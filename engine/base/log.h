#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

namespace vantrel {

enum class LogType { Error = 0, Assert = 1, Warning = 2, Log = 3, Exception = 4 };

/// One entry of the log. Details that vary (ids, addresses, counts) stand in `metaData`, so that one kind of
/// error keeps one message.
struct LogLine {
    LogType type = LogType::Log;
    std::string_view message, metaData = {}, category = {};
    std::string_view stackTrace = {};  ///< of errors and exceptions, only for the listener
};

/// Writes to the engine's console. `SetLogListener` passes the lines on to files and reports.
void Log(const LogLine& line);
inline void Log(std::string_view message) { Log({LogType::Log, message}); }
inline void LogWarning(std::string_view message) { Log({LogType::Warning, message}); }
inline void LogError(std::string_view message, std::string_view metaData = {}) {
    Log({LogType::Error, message, metaData});
}

/// Hears every line, on the thread that wrote it. A line written by the listener itself only reaches the
/// console. An empty function takes the listener away.
using LogListener = std::function<void(const LogLine&)>;
void SetLogListener(LogListener listener);

/// How much reaches the console; the listener hears everything all the same.
enum class ConsoleLog { Nothing, Faults, Everything };
void SetConsole(ConsoleLog log);

void LogException(std::string_view where, const std::exception* failure);
/// From now on an exception that nobody catches is logged before the program ends.
void LogUnhandledExceptions();

/// Runs what may throw. A failure is logged with the place's name, and the caller goes on.
template <class Function>
bool Guard(std::string_view where, Function&& function) {
    try {
        function();
        return true;
    } catch (const std::exception& failure) {
        LogException(where, &failure);
    } catch (...) {
        LogException(where, nullptr);
    }
    return false;
}

}  // namespace vantrel
