#include "game/ground/notifications/local_notifications_service.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <thread>

#include "engine/device/notification.h"
#include "engine/storage/files.h"
#include "framework/overlays/toaster_service.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/notifications/system_reminders.h"
#include "test_support/core_services.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

constexpr char Schedules[] = R"({
    "FromInstallSchedule": [{"Title": "i", "DaysHoursMinutes": [1, 2, 30]}],
    "FromLastLoginSchedule": [{"Title": "a", "Text": "1 & 2, 50%", "DaysHoursMinutes": [0, 0, 10]},
                              {"Title": "b", "DaysHoursMinutes": [0, 1, 0]}]})";

TEST(LocalNotificationsServiceTest, RemindsPlayersWhoHaveLeftTheGame) {
    std::string shown;
    Preferences preferences;
    UtcTime now{std::chrono::days(20'000)};
    const auto inStart = [&](const auto& play) {
        CoreServices core;
        core.clock.SetUtc(now);
        core.assets.data["config/production/LocalNotificationsConfig"] = Schedules;
        LocalNotificationsService::Desktop desktop;
        desktop.show = [&](const std::string& title, const std::string&) {
            shown += title;
            return nullptr;
        };
        desktop.launchUrl = [] { return std::string(); };
        auto& service = core.services.Inject<LocalNotificationsService>(
            std::make_shared<LocalNotificationsService>(preferences, desktop));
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
        hub.FocusChanged(false);
        after(10, "a");
        after(24 * 60 + 79, "b");
        after(1, "i");
    });
    inStart([](auto&, const auto& after, MonoService& hub) {
        hub.PauseChanged(true);
        after(3 * 24 * 60, "ab");
    });
}

/// What the system would be asked to show.
struct Plan : IReminders {
    explicit Plan(std::vector<Reminder>& planned) : Planned(planned) {}
    void Keep(const std::vector<Reminder>& reminders, const std::string&) override { Planned = reminders; }
    std::vector<Reminder>& Planned;
};

TEST(LocalNotificationsServiceTest, OnlyTheTimeOfAReminderComesFromTheRecord) {
    constexpr int64_t later = (26 * 60 + 30) * 60'000;  // as the schedule says
    const struct {
        std::string stored;
        int64_t time;  ///< of the one reminder that follows the installation; 0 if there is none
    } cases[] = {
        {R"({"channel":"vantrel_install","title":"i","text":"","time":5000})", 5000},
        {R"({"channel":"vantrel_install","title":"i","text":"","time":9000000000000000000})", later},
        {R"({"channel":"\n/../","title":"i","text":"","time":5000})", 0},
        {R"({"channel":"vantrel_install","title":"\nExecStart=sh","text":"","time":5000})", 0},
    };
    for (const auto& [stored, time] : cases) {
        CoreServices core;
        core.clock.SetUtc({});
        core.assets.data["config/production/LocalNotificationsConfig"] = Schedules;
        std::string list = stored;
        for (int i = 0; i < 20'000; ++i) list += "," + stored;
        core.preferences.SetText("local_notifications", "[" + list + "]");
        LocalNotificationsService::Desktop desktop;
        desktop.launchUrl = [] { return std::string(); };
        auto& service = core.services.Inject<LocalNotificationsService>(
            std::make_shared<LocalNotificationsService>(core.preferences, desktop));
        std::vector<Reminder> planned;
        service.RemindWhenClosed(std::make_unique<Plan>(planned));
        service.PlayerHasAgreed();
        core.Step(1);
        EXPECT_EQ(std::erase_if(planned, [](const auto& one) { return one.channel == "vantrel_default"; }),
                  2u);
        ASSERT_EQ(planned.size(), time > 0 ? 1u : 0u) << stored;
        if (time == 0) continue;
        EXPECT_EQ(planned[0].channel, "vantrel_install");
        EXPECT_EQ(planned[0].time, time) << stored;
        core.services.DisposeAllServices();
    }
}

TEST(LocalNotificationsServiceTest, WhatFollowsTheInstallationKeepsItsTimeWhateverItSays) {
    Preferences preferences;
    std::vector<Reminder> planned;
    UtcTime now{std::chrono::days(20'000)};
    const auto start = [&](const std::string& firstTitle, bool isInstallation) {
        CoreServices core;
        core.clock.SetUtc(now);
        core.assets.data["config/production/LocalNotificationsConfig"] =
            R"({"FromInstallSchedule": [{"Title": ")" + firstTitle + R"(", "DaysHoursMinutes": [1, 0, 0]},
                                        {"Title": "koi", "DaysHoursMinutes": [5, 0, 0]},
                                        {"Title": "koi", "DaysHoursMinutes": [9, 0, 0]}]})";
        auto& service =
            core.services.Inject<LocalNotificationsService>(std::make_shared<LocalNotificationsService>(
                preferences, LocalNotificationsService::Desktop{.launchUrl = [] { return std::string(); }}));
        service.RemindWhenClosed(std::make_unique<Plan>(planned));
        service.PlayerHasAgreed();
        if (isInstallation) service.ScheduleInstallNotifications();
        core.Step(1);
        core.services.DisposeAllServices();
        std::string plan;
        for (const Reminder& reminder : planned)
            plan += reminder.title + std::to_string(reminder.time / 86'400'000 - 20'000) + " ";
        return plan;
    };
    EXPECT_EQ(start("frog", true), "frog1 koi5 koi9 ");
    EXPECT_EQ(start("Frog!", false), "Frog!1 koi5 koi9 ");
    now += std::chrono::days(2);
    EXPECT_EQ(start("koi", false), "koi5 koi9 ");
}

TEST(LocalNotificationsServiceTest, SendsNothingToPlayersWhoHaveSwitchedItOff) {
    CoreServices core;
    core.assets.data["config/production/LocalNotificationsConfig"] = Schedules;
    auto& news = core.services.Inject<ToasterService>(std::make_shared<ToasterService>(core.preferences));
    int shown = 0;
    LocalNotificationsService::Desktop desktop;
    desktop.show = [&](const std::string&, const std::string&) {
        ++shown;
        return nullptr;
    };
    desktop.launchUrl = [] { return std::string(); };
    auto& service = core.services.Inject<LocalNotificationsService>(
        std::make_shared<LocalNotificationsService>(core.preferences, desktop));
    std::vector<Reminder> planned;
    service.RemindWhenClosed(std::make_unique<Plan>(planned));
    core.Step(1);
    EXPECT_EQ(planned.size(), 0u) << "the player hasn't agreed yet";
    service.PlayerHasAgreed();
    for (const bool isOn : {true, false, true, false}) {
        news.SetEnableNotification(isOn);
        core.Step(1);
        EXPECT_EQ(planned.size(), isOn ? 2u : 0u);
    }
    core.hub.PauseChanged(true);
    core.clock.SetUtc(core.clock.UtcNow() + std::chrono::days(1));
    core.Step(1);
    EXPECT_EQ(shown, 0);
    core.services.DisposeAllServices();
}

/// A machine whose programs only note what they are asked for; whoever gets a message touches it.
class DesktopTest : public testing::Test {
protected:
    DesktopTest() {
        Install("notify-send", "echo default");
        Install("systemctl", "echo \"$@\" >> \"$(dirname \"$0\")/asked\"");
        setenv("PATH", (folder.path.string() + ":" + path).c_str(), 1);
    }
    ~DesktopTest() override { setenv("PATH", path.c_str(), 1); }

    void Install(const std::string& program, const std::string& does) const {
        const auto file = folder.path / program;
        WriteFile(file, "#!/bin/sh\n" + does + "\n");
        std::filesystem::permissions(file, std::filesystem::perms::owner_all);
    }
    /// Until it is so, or for ten seconds.
    static bool Becomes(const std::function<bool()>& isSo) {
        for (int i = 0; i < 1000 && !isSo(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
        return isSo();
    }

    const std::string path = std::getenv("PATH");
    const TempFolder folder;
};

struct Analytics : IBIAnalyticsService {
    void Emit(BIAnalyticsEvent name, EventCategory, Value::Map properties) override {
        told += std::string(NameOf(name)) + ToJson(Value(properties));
    }
    void AddCurrencyProperties(CurrencyFlowType, const Items&, Value::Map&) const override {}
    std::string told;
};

TEST_F(DesktopTest, WhoeverTouchesAReminderSeesTheGame) {
    CoreServices core;
    core.assets.data["config/production/LocalNotificationsConfig"] = Schedules;
    auto& analytics = core.services.Inject<IBIAnalyticsService>(std::make_shared<Analytics>());
    std::string launchUrl;
    int permissionAfter = 3;
    core.services.Inject<LocalNotificationsService>(std::make_shared<LocalNotificationsService>(
        core.preferences,
        LocalNotificationsService::Desktop{
            .show = [](const auto& title,
                       const auto& text) { return std::make_unique<Notification>(title, text); },
            .open = [&](const std::string& link) { launchUrl = link; },
            .launchUrl = [&] { return launchUrl; },
            .permission =
                [&] {
                    return --permissionAfter > 0 ? NotificationPermission::RequestPending
                                                 : NotificationPermission::Denied;
                }}));
    core.hub.PauseChanged(true);
    core.clock.SetUtc(core.clock.UtcNow() + std::chrono::minutes(10));
    EXPECT_TRUE(Becomes([&] {
        core.Step(1);
        return !launchUrl.empty();
    }));
    const std::string& told = static_cast<Analytics&>(analytics).told;
    EXPECT_EQ(told, "");
    for (const bool isHidden : {false, true, false}) core.hub.PauseChanged(isHidden);
    EXPECT_EQ(told, R"(clicked_notification{"Title":"a","Text":"1 & 2, 50%"})");

    bool isAnswered = false;
    core.services.Resolve<LocalNotificationsService>()->RequestNotificationPermission(
        [&](const Result&) { isAnswered = true; });
    core.Step(0.1f);
    EXPECT_FALSE(isAnswered);
    core.Step(0.1f);
    EXPECT_TRUE(isAnswered);
    core.services.DisposeAllServices();
}

TEST_F(DesktopTest, TheSystemPlansWhatPlayersMissWhoHaveClosedTheGame) {
    const auto units = folder.path / "units", data = folder.path / "da\"ta %h", other = folder.path / "other";
    const auto planned = [&] {
        std::set<std::string> files;
        for (const auto& file : std::filesystem::directory_iterator(units))
            if (file.is_regular_file()) files.insert(file.path());
        return files;
    };
    const int64_t time = 1'798'167'600'000;  // 2026-12-25 03:00:00
    const std::string hostile = "Updates\n[Service]\nExecStart=/bin/false \\";
    SystemReminders(other, units).Keep({{"vantrel_default", "x", "", time}}, hostile);
    const std::set<std::string> others = planned();
    SystemReminders ours(data, units);
    ours.Keep({{"vantrel_install", hostile, hostile, time}, {"vantrel_default", "b", "", time}}, hostile);
    EXPECT_EQ(planned().size(), 6);

    for (const std::string& file : planned()) {
        const std::string unit = ReadFile(file).value_or("");
        if (file.ends_with(".timer")) {
            EXPECT_NE(unit.find("\nOnCalendar=2026-12-25 03:00:00 UTC\nPersistent=true\n"),
                      std::string::npos);
            EXPECT_EQ(unit.find("\nExecStart"), std::string::npos) << unit;
        } else if (!others.contains(file)) {
            const size_t start = unit.find("\nExecStart=:/bin/");  // whatever the path of the game holds
            EXPECT_EQ(start, unit.rfind("\nExecStart=")) << unit;
            EXPECT_NE(unit.find("da\\x22ta %%h\"\n", start), std::string::npos) << unit;
        }
    }
    const auto asked = [&] { return ReadFile(folder.path / "asked").value_or(""); };
    EXPECT_TRUE(
        Becomes([&] { return asked().find("start vantrel-vantrel_install-0-") != std::string::npos; }));

    ours.Keep({}, hostile);
    EXPECT_EQ(planned(), others);
}

/// A computer that was off at the time of a reminder starts it before there is a desktop.
TEST_F(DesktopTest, AReminderThatNobodyCouldSeeIsShownAgain) {
    const auto units = folder.path / "units", data = folder.path / "data";
    SystemReminders(data, units).Keep({{"vantrel_default", "a", "b", 0}}, "");
    std::string name;
    for (const auto& file : std::filesystem::directory_iterator(units)) {
        if (file.path().extension() != ".service") continue;
        name = file.path().stem();
        const std::string unit = ReadFile(file).value_or("");
        EXPECT_NE(unit.find("\nRestart=on-failure\n"), std::string::npos) << unit;
    }
    Install("notify-send", "echo \"$@\" > \"$(dirname \"$0\")/shown\"; exit 1");
    EXPECT_EQ(ShowReminder(data, name), 1);
    EXPECT_TRUE(ReadFile(folder.path / "shown").value_or("").ends_with("-- a b\n"));
    Install("notify-send", "exit 0");
    EXPECT_EQ(ShowReminder(data, name), 0);
}

}  // namespace
}  // namespace vantrel
