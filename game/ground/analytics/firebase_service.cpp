/*
 * Reports the previous run's crash, then sets up crash reporting for this one, with the logs added
 * if the settings ask for it. Success is announced a frame after Initialize, and a user identifier
 * given earlier is held until then. On Amazon none of this is started.
 */
#include "game/ground/analytics/firebase_service.h"

#include "engine/device/crash_report.h"
#include "engine/device/device.h"
#include "engine/storage/files.h"
#include "framework/analytics/analytics_events.h"
#include "framework/core/debugger.h"
#include "framework/flow/mono_service.h"
#include "framework/log/logger_service.h"
#include "framework/platform/device_service.h"

namespace vantrel {

/// Tells it once: the file then has another name, for whoever looks for it on this machine.
void FirebaseService::TellLastCrash(const std::filesystem::path& file) const {
    const auto report = ReadFile(file);
    if (!report) return;
    std::error_code error;
    std::filesystem::rename(file, file.parent_path() / "crash_told.txt", error);
    // The report is sent only after the rename has worked. Otherwise the file would keep its name
    // and be told again at each start.
    if (error) return;
    if (auto* analytics = Services()->Find<IAnalyticsService>())
        analytics->Emit(EventName::client_exception, EventCategory::failed,
                        {{"error_message", "The game has crashed"}, {"log_history", *report}});
}

void FirebaseService::Initialize() {
    auto* device = GetService<DeviceService>();
    if (device->GetPlatformType() == PlatformAppType::Amazon) return;
    const auto crash = device->GetDevice().DataFolder() / "crash.txt";
    // Must come before ReportCrashesTo, which is given the same path: the old report is read and
    // moved away first.
    TellLastCrash(crash);
    ReportCrashesTo(crash);
    if (Config().SendClientLogs) ForwardLogs();
    GetService<MonoService>()->WaitForUpdateFrames(1, [this] {
        _status = FireBaseInitializationStatus::Success;
        Debugger::Log("Firebase Service initialization complete with status: Success");
        if (!_identifier.empty()) SetCrashReportUser(_identifier);
        OnInitialized.Raise();
    });
}

void FirebaseService::SetCrashlyticsUserId(std::string identifier) {
    // Kept even before initialization has succeeded, since the callback in Initialize passes it on
    // then.
    _identifier = std::move(identifier);
    if (_status == FireBaseInitializationStatus::Success) SetCrashReportUser(_identifier);
}

void FirebaseService::ForwardLogs() {
    auto* logger = GetService<LoggerService>();
    Listen(logger->OnLogReceivedEvent,
           [](const LoggerService::LogInfo& entry) { AddToCrashReport(entry.message); });
    for (auto* faults : {&logger->OnLogErrorReceivedEvent, &logger->OnLogExceptionReceivedEvent}) {
        Keep(faults->Add([](const LoggerService::LogInfo& entry, const auto&) {
            for (const std::string* text :
                 {&entry.message, &entry.metaData, &entry.category, &entry.stackTrace}) {
                // An error can come without some of these parts, and empty ones would only add
                // blank entries to the report.
                if (!text->empty()) AddToCrashReport(*text);
            }
        }));
    }
}

}  // namespace vantrel
