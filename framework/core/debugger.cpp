/*
 * Routes messages by IsEnableLogs, either to the engine's log or to the static events that others
 * subscribe to. Errors and exceptions take exactly one of the two ways, while the assertion
 * helpers only choose a severity and pass the message on.
 */
#include "framework/core/debugger.h"

#include <string>

#include "engine/base/log.h"

namespace vantrel {

void Debugger::Log(std::string_view message, std::string_view metaData) {
    if (IsEnableLogs) vantrel::Log({LogType::Log, message, metaData});
    // Raised with logs enabled too, unlike the error and exception events.
    OnLogReceived.Raise(message, metaData);
}

void Debugger::LogWarning(std::string_view message, std::string_view metaData) {
    if (IsEnableLogs) vantrel::Log({LogType::Warning, message, metaData});
}

void Debugger::LogError(std::string_view message, std::string_view metaData, std::string_view category) {
    if (IsEnableLogs) {
        vantrel::Log({LogType::Error, message, metaData, category});
    } else {
        OnErrorReceived.Raise(message, metaData, category);
    }
}

void Debugger::LogException(const std::exception& exception, std::string_view metaData,
                            std::string_view category) {
    // Listeners get the exception object itself; the engine's log below gets only its text.
    if (!IsEnableLogs) return OnExceptionReceived.Raise(exception, metaData, category);
    vantrel::Log({LogType::Exception, exception.what(), metaData, category});
}

void Debugger::Assert(std::string_view message, bool condition, std::string_view metaData,
                      std::string_view category) {
    if (!condition) LogError("[Condition: False]: " + std::string(message), metaData, category);
}

void Debugger::LogAssertion(std::string_view message, bool condition, std::string_view metaData,
                            std::string_view category) {
    // A false condition goes through Assert, so "x" is logged as the error "[Condition: False]:
    // x"; the plain line carries no category.
    condition ? Log(message, metaData) : Assert(message, condition, metaData, category);
}

}  // namespace vantrel
