#include "game/ground/notifications/local_notifications_service.h"

#include <algorithm>
#include <iterator>
#include <tuple>

#include "engine/base/clock.h"
#include "engine/device/link_value.h"
#include "engine/device/notification.h"
#include "engine/records/json.h"
#include "engine/storage/preferences.h"
#include "framework/flow/mono_service.h"
#include "framework/overlays/toaster_service.h"
#include "framework/ui/localized_text.h"
#include "game/ground/analytics/bi_analytics_events.h"

namespace vantrel {

namespace {

constexpr char StoreKey[] = "local_notifications", LastLaunchKey[] = "last_notification_launch";
constexpr char DefaultChannelId[] = "vantrel_default", InstallChannelId[] = "vantrel_install";

int64_t MillisecondsOf(const DaysHoursMinutes& delay) {
    return ((int64_t{delay.x} * 24 + delay.y) * 60 + delay.z) * 60'000;
}

Reminder InPlayersLanguage(Reminder reminder) {
    reminder.title = Localized(reminder.title);
    reminder.text = Localized(reminder.text);
    return reminder;
}

}  // namespace

LocalNotificationsService::LocalNotificationsService(Preferences& preferences, Desktop desktop)
    : _preferences(preferences), _desktop(std::move(desktop)) {}

LocalNotificationsService::~LocalNotificationsService() = default;

void LocalNotificationsService::Initialize() {
    _reminders = Stored();
    Schedule(DefaultChannelId, Config().FromLastLoginSchedule);
    auto* mono = GetService<MonoService>();
    Listen(mono->OnApplicationPauseEvent, [this](bool isHidden) {
        _isHidden = isHidden;
        if (!isHidden) CheckLaunchedFromNotification();
    });
    // A window that lies behind others is open too, but nobody looks at it.
    Listen(mono->OnApplicationFocusEvent, [this](bool hasFocus) {
        _hasFocus = hasFocus;
        if (hasFocus) CheckLaunchedFromNotification();
    });
    // In each frame: the seconds stand still while the window is hidden.
    Listen(mono->OnUpdate, [this](float) {
        ShowWhatIsDue();
        OpenWhatWasTouched();
        HandOver();
    });
    if (auto* texts = Services()->Find<LocalizationService>())
        Listen(texts->OnChangedLanguage, [this] { _isHandedOver = false; });
    if (auto* news = Services()->Find<ToasterService>())
        Listen(news->OnEnableNotification, [this] { _isHandedOver = false; });
    CheckLaunchedFromNotification();
}

void LocalNotificationsService::Dispose() {
    if (IsInitialized() && !IsDisposed()) HandOver();
    _shown.clear();
    BaseService::Dispose();
}

void LocalNotificationsService::RemindWhenClosed(std::unique_ptr<IReminders> reminders) {
    _whenClosed = std::move(reminders);
    _isHandedOver = false;
}

void LocalNotificationsService::ScheduleInstallNotifications() {
    if (IsInitialized()) Schedule(InstallChannelId, Config().FromInstallSchedule);
}

int64_t LocalNotificationsService::Now() const {
    return GetService<MonoService>()->GetClock().UtcNow().time_since_epoch().count();
}

bool LocalNotificationsService::IsWanted() const {
    const auto* news = Services()->Find<ToasterService>();
    return !news || news->EnableNotification();
}

std::vector<Reminder> LocalNotificationsService::Planned(
    const std::string& channel, const std::vector<NotificationData>& schedule) const {
    std::vector<Reminder> reminders;
    for (const NotificationData& entry : schedule)
        reminders.push_back({channel, entry.Title, entry.Text, Now() + MillisecondsOf(entry.DaysHoursMinutes),
                             static_cast<int>(reminders.size())});
    return reminders;
}

void LocalNotificationsService::Schedule(const std::string& channel,
                                         const std::vector<NotificationData>& schedule) {
    std::erase_if(_reminders, [&](const Reminder& reminder) { return reminder.channel == channel; });
    std::ranges::move(Planned(channel, schedule), std::back_inserter(_reminders));
    Store();
}

void LocalNotificationsService::ShowWhatIsDue() {
    const int64_t now = Now();
    const size_t count = std::erase_if(_reminders, [&](const Reminder& reminder) {
        if (reminder.time > now) return false;
        if ((!_isHidden && _hasFocus) || !IsWanted()) return true;
        const Reminder said = InPlayersLanguage(reminder);
        if (auto shown = _desktop.show(said.title, said.text)) _shown.emplace_back(std::move(shown), said);
        return true;
    });
    if (count > 0) Store();
}

void LocalNotificationsService::OpenWhatWasTouched() {
    std::erase_if(_shown, [this](const auto& shown) {
        if (shown.first->IsShown()) return false;
        if (shown.first->WasTouched()) _desktop.open(shown.second.Link());
        return true;
    });
}

/// Only their times come from the record. All else goes to the system, and a saved game may come from
/// somebody else.
std::vector<Reminder> LocalNotificationsService::Stored() const {
    std::vector<Reminder> stored, reminders;
    FromSaved(_preferences.GetText(StoreKey, "[]"), stored);
    for (const Reminder& planned : Planned(InstallChannelId, Config().FromInstallSchedule)) {
        const auto same = std::ranges::find_if(stored, [&](const Reminder& reminder) {
            if (reminder.channel != planned.channel) return false;
            return reminder.place
                       ? reminder.place == planned.place
                       : std::tie(reminder.title, reminder.text) == std::tie(planned.title, planned.text);
        });
        if (same == stored.end()) continue;
        reminders.push_back(planned);
        reminders.back().time = std::min(same->time, planned.time);
    }
    return reminders;
}

void LocalNotificationsService::Store() {
    _preferences.SetText(StoreKey, ToJson(_reminders));
    _preferences.Save();
    _isHandedOver = false;
}

/// Not handed over at every change: the start makes several at once, and its language comes a little later.
void LocalNotificationsService::HandOver() {
    if (!_whenClosed || !_hasAgreed || std::exchange(_isHandedOver, true)) return;
    std::vector<Reminder> reminders;
    if (IsWanted()) {
        for (const Reminder& reminder : _reminders) reminders.push_back(InPlayersLanguage(reminder));
    }
    Guard("reminders for players who close the game",
          [&] { _whenClosed->Keep(reminders, Config().ChannelName + ": " + Config().ChannelDescription); });
}

void LocalNotificationsService::CheckLaunchedFromNotification() {
    const std::string link = _desktop.launchUrl();
    if (!link.starts_with(ReminderLinks) || link == _preferences.GetText(LastLaunchKey)) return;
    _preferences.SetText(LastLaunchKey, link);
    TrackEvent(BIAnalyticsEvent::clicked_notification,
               {{"Title", LinkValue(link, "title")}, {"Text", LinkValue(link, "text")}});
}

void LocalNotificationsService::RequestNotificationPermission(Done onAnswered) {
    auto* mono = GetService<MonoService>();
    if (!mono || _desktop.permission() != NotificationPermission::RequestPending) return Report(onAnswered);
    mono->WaitForUpdateFrames(1, [this, onAnswered = std::move(onAnswered)]() mutable {
        RequestNotificationPermission(std::move(onAnswered));
    });
}

}  // namespace vantrel
