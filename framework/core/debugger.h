#pragma once

#include <exception>
#include <string_view>

#include "engine/base/event.h"

namespace vantrel {

/// The log of everything above the engine. Messages begin with bracketed tags that name the speaking part;
/// details that vary go into the metadata, so that one kind of error keeps one text.
///
/// With logs enabled it writes to the engine's log; with logs disabled it only raises its events.
class Debugger {
public:
    static void Log(std::string_view message, std::string_view metaData = {});
    static void LogWarning(std::string_view message, std::string_view metaData = {});
    static void LogError(std::string_view message, std::string_view metaData = {},
                         std::string_view category = {});
    static void LogException(const std::exception& exception, std::string_view metaData = {},
                             std::string_view category = {});
    /// Logs an error when the condition is false.
    static void Assert(std::string_view message, bool condition, std::string_view metaData = {},
                       std::string_view category = {});

    /// Logs a line either way: an error when the condition is false, else a plain one.
    static void LogAssertion(std::string_view message, bool condition, std::string_view metaData = {},
                             std::string_view category = {});

    static inline bool IsEnableLogs = false;
    static inline Event<std::string_view, std::string_view> OnLogReceived;
    static inline Event<std::string_view, std::string_view, std::string_view> OnErrorReceived;
    static inline Event<const std::exception&, std::string_view, std::string_view> OnExceptionReceived;
};

}  // namespace vantrel
