/*
 * Writes a line to stderr if the console setting lets it through, then hands it to the one
 * listener of the whole program, on the calling thread. Errors and exceptions get a stack trace on
 * the way there. Caught exceptions and those that end the program take the same path through
 * `Log`.
 */
#include "engine/base/log.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <mutex>

namespace vantrel {

namespace {

// Guards the pointer below, not the call: a listener may replace itself without a deadlock.
std::mutex listenerLock;
std::shared_ptr<const LogListener> listener;
std::atomic<ConsoleLog> console = ConsoleLog::Everything;
/// Aligned like what follows it in a program: our linker write-protects from here on, and a gap that reaches
/// into the next page keeps the program from starting.
alignas(void*) thread_local bool isListening = false;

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

/// Who called whom, the newest first, without this file's own functions. For functions without a name here,
/// call `addr2line -Cfe build/release/apps/game/game +0x1234`.
std::string StackTrace() {
    // `Own` skips StackTrace and Log, which leaves room for 24 - 2 = 22 callers.
    constexpr int Own = 2, Most = 24;
    void* frames[Most];
    const int count = backtrace(frames, Most);
    std::string trace;
    for (int i = Own; i < count; ++i) {
        Dl_info place{};
        if (!dladdr(frames[i], &place)) continue;
        if (place.dli_sname) {
            // The result is allocated with malloc, hence the free. It is null for names that are
            // not mangled, such as those of C functions, and the raw name is used then.
            char* name = abi::__cxa_demangle(place.dli_sname, nullptr, nullptr, nullptr);
            trace += name ? name : place.dli_sname;
            std::free(name);
        } else {
            char offset[32];
            // Counted from where the module was loaded, so the number stays the same wherever the
            // system puts it.
            std::snprintf(offset, sizeof offset, "+0x%tx",
                          static_cast<char*>(frames[i]) - static_cast<char*>(place.dli_fbase));
            trace += offset;
        }
        trace += '\n';
    }
    return trace;
}

void Print(const LogLine& line) {
    const auto print = [](const char* before, std::string_view text) {
        // A string_view need not end with a zero, so its length goes along.
        std::fprintf(stderr, "%s%.*s\n", before, static_cast<int>(text.size()), text.data());
    };
    print(Prefix(line.type), line.message);
    if (!line.metaData.empty()) print("", line.metaData);
}

}  // namespace

void Log(const LogLine& line) {
    if (console == ConsoleLog::Everything || (console == ConsoleLog::Faults && line.type != LogType::Log))
        Print(line);
    // Set per thread: it stops a listener that logs from calling itself without end, while other
    // threads are still heard.
    if (isListening) return;
    std::shared_ptr<const LogListener> current;
    {
        const std::lock_guard lock(listenerLock);
        // This share keeps the listener alive if another thread replaces it during the call.
        current = listener;
    }
    if (!current) return;
    isListening = true;
    try {
        LogLine heard = line;
        // Stands outside the `if` because `stackTrace` is only a view of it and must last through
        // the call.
        std::string trace;
        if (line.type == LogType::Error || line.type == LogType::Exception)
            heard.stackTrace = trace = StackTrace();
        (*current)(heard);
    } catch (...) {
        std::fputs("exception: the log listener failed\n", stderr);
    }
    isListening = false;
}

void SetLogListener(LogListener newListener) {
    auto next = newListener ? std::make_shared<const LogListener>(std::move(newListener)) : nullptr;
    const std::lock_guard lock(listenerLock);
    // The old listener lands in `next`, which is destroyed after the lock is released, so its
    // destructor may log.
    listener.swap(next);
}

void SetConsole(ConsoleLog log) { console = log; }

void LogException(std::string_view where, const std::exception* failure) {
    std::string text(where);
    text += ": ";
    text += failure ? failure->what() : "unknown failure";
    Log({LogType::Exception, text});
}

void LogUnhandledExceptions() {
    std::set_terminate([] {
        std::string what = "unknown";
        try {
            // Thrown again to get at its text. Without a current exception, as when a joinable
            // thread is destroyed, "unknown" remains.
            if (const auto failure = std::current_exception()) std::rethrow_exception(failure);
        } catch (const std::exception& failure) {
            what = failure.what();
        } catch (...) {
        }
        Log({LogType::Exception, "Un-handled exception - is fatal: True message: " + what});
        std::abort();
    });
}

}  // namespace vantrel
