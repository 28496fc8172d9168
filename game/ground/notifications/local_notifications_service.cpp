#include "game/ground/notifications/local_notifications_service.h"

#include "engine/base/clock.h"
#include "engine/records/json.h"
#include "engine/storage/preferences.h"
#include "framework/flow/mono_service.h"
#include "framework/ui/localized_text.h"

namespace vantrel {

namespace {

constexpr char StoreKey[] = "local_notifications";
constexpr char DefaultChannelId[] = "vantrel_default", InstallChannelId[] = "vantrel_install";

int64_t MillisecondsOf(const DaysHoursMinutes& delay) {
    return ((int64_t{delay.x} * 24 + delay.y) * 60 + delay.z) * 60'000;
}

}  // namespace

void LocalNotificationsService::Initialize() {
    FromJson(_preferences.GetText(StoreKey, "[]"), _reminders);
    Schedule(DefaultChannelId, Config().FromLastLoginSchedule);
    auto* mono = GetService<MonoService>();
    Listen(mono->OnApplicationPauseEvent, [this](bool isHidden) { _isHidden = isHidden; });
    Listen(mono->OnPerSecondUpdate, [this](float) { ShowWhatIsDue(); });
}

void LocalNotificationsService::Dispose() { BaseService::Dispose(); }

void LocalNotificationsService::ScheduleInstallNotifications() {
    if (IsInitialized()) Schedule(InstallChannelId, Config().FromInstallSchedule);
}

int64_t LocalNotificationsService::Now() const {
    return GetService<MonoService>()->GetClock().UtcNow().time_since_epoch().count();
}

void LocalNotificationsService::Schedule(const std::string& channel,
                                         const std::vector<NotificationData>& schedule) {
    std::erase_if(_reminders, [&](const Reminder& reminder) { return reminder.channel == channel; });
    for (const NotificationData& entry : schedule)
        _reminders.push_back(
            {channel, entry.Title, entry.Text, Now() + MillisecondsOf(entry.DaysHoursMinutes)});
    Store();
}

void LocalNotificationsService::ShowWhatIsDue() {
    const int64_t now = Now();
    const size_t count = std::erase_if(_reminders, [&](const Reminder& reminder) {
        if (reminder.time > now) return false;
        if (_isHidden) _show(Localized(reminder.title), Localized(reminder.text));
        return true;
    });
    if (count > 0) Store();
}

void LocalNotificationsService::Store() {
    _preferences.SetText(StoreKey, ToJson(_reminders));
    _preferences.Save();
}

}  // namespace vantrel
