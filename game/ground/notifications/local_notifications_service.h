#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "framework/core/base_service.h"

namespace vantrel {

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
    std::vector<NotificationData> FromInstallSchedule, FromLastLoginSchedule;
};
BOOST_DESCRIBE_STRUCT(LocalNotificationsConfig, (BaseServiceConfig),
                      (FromInstallSchedule, FromLastLoginSchedule))

/// Reminds players of their garden while the game is open but out of sight: some time after the installation,
/// and some time after each start. Whoever looks at the game needs no reminder.
class LocalNotificationsService : public ConfiguredService<LocalNotificationsConfig> {
public:
    /// Gets title and text, in the player's language.
    using Show = std::function<void(const std::string& title, const std::string& text)>;

    LocalNotificationsService(Preferences& preferences, Show show)
        : _preferences(preferences), _show(std::move(show)) {}

    /// At the first start of all.
    void ScheduleInstallNotifications();

    void Dispose() override;

protected:
    void Initialize() override;

private:
    struct Reminder {
        std::string channel, title, text;
        int64_t time = 0;
        BOOST_DESCRIBE_CLASS(Reminder, (), (channel, title, text, time), (), ())
    };

    /// In place of what the channel has.
    void Schedule(const std::string& channel, const std::vector<NotificationData>& schedule);
    void ShowWhatIsDue();
    void Store();
    int64_t Now() const;

    Preferences& _preferences;
    const Show _show;
    std::vector<Reminder> _reminders;
    bool _isHidden = false;
};

}  // namespace vantrel
