#include "framework/core/debugger.h"

#include <string>

#include "engine/base/log.h"

namespace vantrel {

namespace {

void Write(LogType type, std::string_view message, std::string_view metaData) {
    std::string text(message);
    if (!metaData.empty()) text.append("\n").append(metaData);
    vantrel::Log(type, text);
}

}  // namespace

void Debugger::Log(std::string_view message, std::string_view metaData) {
    if (IsEnableLogs) Write(LogType::Log, message, metaData);
    OnLogReceived.Raise(message, metaData);
}

void Debugger::LogWarning(std::string_view message, std::string_view metaData) {
    if (IsEnableLogs) Write(LogType::Warning, message, metaData);
}

void Debugger::LogError(std::string_view message, std::string_view metaData, std::string_view category) {
    if (IsEnableLogs) {
        Write(LogType::Error, message, metaData);
    } else {
        OnErrorReceived.Raise(message, metaData, category);
    }
}

void Debugger::LogException(const std::exception& exception, std::string_view metaData,
                            std::string_view category) {
    if (!IsEnableLogs) return OnExceptionReceived.Raise(exception, metaData, category);
    vantrel::Log(LogType::Exception, exception.what());
    if (!metaData.empty()) vantrel::Log(LogType::Error, metaData);
}

void Debugger::Assert(std::string_view message, bool condition, std::string_view metaData,
                      std::string_view category) {
    if (!condition) LogError("[Condition: False]: " + std::string(message), metaData, category);
}

}  // namespace vantrel
