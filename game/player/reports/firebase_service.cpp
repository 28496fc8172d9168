#include "game/player/reports/firebase_service.h"

#include "engine/device/crash_report.h"
#include "engine/device/device.h"
#include "framework/log/logger_service.h"
#include "framework/platform/device_service.h"
#include "game/player/login/login_service.h"

namespace vantrel {

void FirebaseService::Initialize() {
    ReportCrashesTo(GetService<DeviceService>()->GetDevice().DataFolder() / "crash.txt");
    auto* login = GetService<LoginService>();
    Listen(login->OnLoginComplete, [login](const Result& result) {
        if (result.Success()) SetCrashReportUser(login->LoginData().userId);
    });
    if (!Config().SendClientLogs) return;
    auto* logger = GetService<LoggerService>();
    Listen(logger->OnLogReceivedEvent,
           [](const LoggerService::Entry& entry) { AddToCrashReport(entry.message); });
    for (auto* faults : {&logger->OnLogErrorReceivedEvent, &logger->OnLogExceptionReceivedEvent}) {
        Keep(faults->Add([](const LoggerService::Entry& entry, const auto&) {
            for (const std::string* text :
                 {&entry.message, &entry.metaData, &entry.category, &entry.stackTrace}) {
                if (!text->empty()) AddToCrashReport(*text);
            }
        }));
    }
}

void FirebaseService::Dispose() { BaseService::Dispose(); }

}  // namespace vantrel
