#include "engine/device/crash_report.h"

#include <fcntl.h>
#include <signal.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>
#include <mutex>

namespace vantrel {

namespace {

// A signal handler may neither allocate nor lock: everything lies ready.
char path[4096], user[128], lines[32 << 10];
size_t written = 0;  ///< of all time; `lines` begins anew whenever it is full
std::mutex writing;

void Write(int file, const char* text, size_t size) { (void)!write(file, text, size); }

void WriteReport(int signal) {
    unlink(path);  // it may be a link to something else
    const int file = open(path, O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    if (file >= 0) {
        Write(file, user, strnlen(user, sizeof user));
        Write(file, "\n", 1);
        const size_t end = written % sizeof lines;
        if (written >= sizeof lines) Write(file, lines + end, sizeof lines - end);
        Write(file, lines, end);
        close(file);
    }
    raise(signal);  // its usual end, now that this handler is gone
}

}  // namespace

void ReportCrashesTo(const std::filesystem::path& file) {
    const std::string name = file.string();
    if (name.size() >= sizeof path) return;
    std::copy_n(name.c_str(), name.size() + 1, path);
    // After a stack overflow the usual stack has no room for the handler.
    static char memory[64 << 10];
    const stack_t stack{.ss_sp = memory, .ss_flags = 0, .ss_size = sizeof memory};
    stack_t present{};
    if (sigaltstack(nullptr, &present) == 0 && present.ss_flags & SS_DISABLE) sigaltstack(&stack, nullptr);
    for (const int signal : {SIGSEGV, SIGABRT, SIGBUS, SIGFPE, SIGILL}) {
        struct sigaction before {};
        sigaction(signal, nullptr, &before);
        if (before.sa_handler != SIG_DFL) continue;
        struct sigaction report {};
        report.sa_handler = WriteReport;
        report.sa_flags = SA_RESETHAND | SA_ONSTACK;
        sigaction(signal, &report, nullptr);
    }
}

void SetCrashReportUser(std::string_view userId) {
    const size_t size = std::min(userId.size(), sizeof user - 1);
    std::copy_n(userId.data(), size, user);
    user[size] = '\0';
}

void AddToCrashReport(std::string_view line) {
    const std::lock_guard lock(writing);
    const auto add = [](char c) { lines[written++ % sizeof lines] = c; };
    std::ranges::for_each(line, add);
    add('\n');
}

}  // namespace vantrel
