#include "engine/base/log.h"

#include <atomic>
#include <cstdio>
#include <memory>
#include <mutex>

namespace vantrel {

namespace {

std::mutex listenerLock;
std::shared_ptr<const LogListener> listener;
std::atomic<ConsoleLog> console = ConsoleLog::Everything;
thread_local bool isListening = false;

const char* Prefix(LogType type) {
    switch (type) {
        case LogType::Error:
            return "error: ";
        case LogType::Assert:
            return "assertion: ";
        case LogType::Warning:
            return "warning: ";
        case LogType::Exception:
            return "exception: ";
        case LogType::Log:
            break;
    }
    return "";
}

}  // namespace

void Log(LogType type, std::string_view message) {
    if (console == ConsoleLog::Everything || (console == ConsoleLog::Faults && type != LogType::Log)) {
        std::fprintf(stderr, "%s%.*s\n", Prefix(type), static_cast<int>(message.size()), message.data());
    }
    if (isListening) return;
    std::shared_ptr<const LogListener> current;
    {
        const std::lock_guard lock(listenerLock);
        current = listener;
    }
    if (!current) return;
    isListening = true;
    try {
        (*current)(type, message, {});
    } catch (...) {
        std::fputs("exception: the log listener failed\n", stderr);
    }
    isListening = false;
}

void SetLogListener(LogListener newListener) {
    auto next = newListener ? std::make_shared<const LogListener>(std::move(newListener)) : nullptr;
    const std::lock_guard lock(listenerLock);
    listener.swap(next);
}

void SetConsole(ConsoleLog log) { console = log; }

void LogException(std::string_view where, const std::exception* failure) {
    std::string text(where);
    text += ": ";
    text += failure ? failure->what() : "unknown failure";
    Log(LogType::Exception, text);
}

}  // namespace vantrel
