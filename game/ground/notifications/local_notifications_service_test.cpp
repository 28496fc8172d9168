#include "game/ground/notifications/local_notifications_service.h"

#include <gtest/gtest.h>

#include "test_support/core_services.h"

namespace vantrel {
namespace {

TEST(LocalNotificationsServiceTest, RemindsThoseWhoAreElsewhere) {
    std::string shown;
    Preferences preferences;
    UtcTime now{std::chrono::days(20'000)};
    const auto inStart = [&](const auto& play) {
        CoreServices core;
        core.clock.SetUtc(now);
        core.assets.data["config/production/LocalNotificationsConfig"] = R"({
            "FromInstallSchedule": [{"Title": "i", "DaysHoursMinutes": [1, 2, 30]}],
            "FromLastLoginSchedule": [{"Title": "a", "DaysHoursMinutes": [0, 0, 10]},
                                      {"Title": "b", "DaysHoursMinutes": [0, 1, 0]}]})";
        auto& service =
            core.services.Inject<LocalNotificationsService>(std::make_shared<LocalNotificationsService>(
                preferences, [&](const std::string& title, const std::string&) { shown += title; }));
        play(
            service,
            [&](int minutes, const std::string& expected) {
                shown.clear();
                core.clock.SetUtc(now += std::chrono::minutes(minutes));
                core.Step(1);
                EXPECT_EQ(shown, expected) << "after " << minutes << " minutes";
            },
            core.hub);
        core.services.DisposeAllServices();
    };
    inStart([](auto& service, const auto& after, MonoService& hub) {
        service.ScheduleInstallNotifications();
        after(11, "");  // the player is here
        hub.PauseChanged(true);
        after(48, "");
        after(1, "b");
    });
    inStart([](auto&, const auto& after, MonoService& hub) {
        hub.PauseChanged(true);
        after(10, "a");
        after(24 * 60 + 79, "b");
        after(1, "i");
    });
    inStart([](auto&, const auto& after, MonoService& hub) {
        hub.PauseChanged(true);
        after(3 * 24 * 60, "ab");
    });
}

}  // namespace
}  // namespace vantrel
