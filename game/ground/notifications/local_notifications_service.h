#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "framework/core/base_service.h"
#include "framework/core/result.h"
#include "game/ground/notifications/reminders.h"

namespace vantrel {

class Notification;
class Preferences;

struct DaysHoursMinutes {
    int x = 0, y = 0, z = 0;
};
BOOST_DESCRIBE_STRUCT(DaysHoursMinutes, (), (x, y, z))

struct NotificationData {
    std::string Title, Text;
    vantrel::DaysHoursMinutes DaysHoursMinutes;
};
BOOST_DESCRIBE_STRUCT(NotificationData, (), (Title, Text, DaysHoursMinutes))

struct LocalNotificationsConfig : BaseServiceConfig {
    std::string ChannelName = "Default Channel", ChannelDescription = "Vantrel Updates";
    /// Those that follow the installation are known by their place from then on: new ones go to the end.
    std::vector<NotificationData> FromInstallSchedule, FromLastLoginSchedule;
};
BOOST_DESCRIBE_STRUCT(LocalNotificationsConfig, (BaseServiceConfig),
                      (ChannelName, ChannelDescription, FromInstallSchedule, FromLastLoginSchedule))

/// Whether the game may show messages outside of itself.
enum class NotificationPermission {
    NotRequested = 0,
    Allowed = 1,
    Denied = 2,
    DeniedDontAskAgain = 3,
    RequestPending = 4,
    NotificationsBlockedForApp = 5
};

/// Reminds players of their garden: some time after the installation, and some time after each start. Whoever
/// looks at the game needs no reminder, and whoever has switched the news off wants none.
///
/// While the game is open but out of sight it reminds by itself. For players who have closed it somebody else
/// must do that, see `RemindWhenClosed`.
class LocalNotificationsService : public ConfiguredService<LocalNotificationsConfig> {
public:
    /// The desktop around the game.
    struct Desktop {
        /// Shows a message. Gets title and text, in the player's language. None when nothing could be shown.
        std::function<std::unique_ptr<Notification>(const std::string& title, const std::string& text)> show;
        /// Brings the game to the front, as that link would.
        std::function<void(const std::string& link)> open;
        /// The link that has opened the game last.
        std::function<std::string()> launchUrl;
        std::function<NotificationPermission()> permission = [] { return NotificationPermission::Allowed; };
    };

    LocalNotificationsService(Preferences& preferences, Desktop desktop);
    ~LocalNotificationsService() override;

    /// Lets the system remind players who have closed the game. Only for games that people play: tests and
    /// scripts must leave the system alone.
    void RemindWhenClosed(std::unique_ptr<IReminders> reminders);
    /// Whoever closes the very first screen again wants no reminders: the system hears of them only from here
    /// on.
    void PlayerHasAgreed() { _hasAgreed = true; }

    /// Plans the reminders that follow the installation. At the first start of all.
    void ScheduleInstallNotifications();
    /// Tells the analytics when the player has come back through a reminder, once for each.
    void CheckLaunchedFromNotification();
    /// Asks whether the game may show messages. Calls back as soon as the player has decided, also when they
    /// have decided against it.
    void RequestNotificationPermission(Done onAnswered);

    void Dispose() override;

protected:
    void Initialize() override;

private:
    /// A channel's reminders, counted from now.
    std::vector<Reminder> Planned(const std::string& channel,
                                  const std::vector<NotificationData>& schedule) const;
    /// Plans a channel's reminders, in place of those that it has.
    void Schedule(const std::string& channel, const std::vector<NotificationData>& schedule);
    void ShowWhatIsDue();
    void OpenWhatWasTouched();
    /// The reminders of earlier starts that are still to come.
    std::vector<Reminder> Stored() const;
    void Store();
    void HandOver();
    int64_t Now() const;
    bool IsWanted() const;

    Preferences& _preferences;
    const Desktop _desktop;
    std::unique_ptr<IReminders> _whenClosed;
    std::vector<Reminder> _reminders;
    std::vector<std::pair<std::unique_ptr<Notification>, Reminder>> _shown;
    bool _isHidden = false, _hasFocus = true, _isHandedOver = false, _hasAgreed = false;
};

}  // namespace vantrel
