#include "game/ground/notifications/system_reminders.h"

#include <cstdlib>
#include <ctime>
#include <map>

#include "engine/base/hash.h"
#include "engine/device/notification.h"
#include "engine/records/json.h"
#include "engine/storage/files.h"
#include "engine/storage/folder_lock.h"

namespace vantrel {

namespace {

namespace fs = std::filesystem;

constexpr char PlannedFile[] = "reminders.json";

/// What became due while the computer was off comes as soon as the player is back, and that is before there
/// is a desktop. Where a program is missing, nothing will come of trying again.
constexpr char TryAgain[] =
    "StartLimitIntervalSec=600\nStartLimitBurst=60\n\n[Service]\nRestart=on-failure\nRestartSec=3\n"
    "RestartPreventExitStatus=127\n";

/// The system starts no program whose path holds a quote, as that of a folder may. A shell does.
constexpr char Start[] = "ExecStart=:/bin/sh -c 'exec \"$0\" \"$@\"' ";

/// The text as one word of a command, whatever stands in it.
std::string ForCommand(const std::string& text) {
    std::string word = "\"";
    for (const unsigned char c : text) {
        if (c < ' ' || c == '"' || c == '\\') {
            word += {'\\', 'x', "0123456789abcdef"[c >> 4], "0123456789abcdef"[c & 15]};
        } else {
            word += c == '%' ? "%%" : std::string(1, static_cast<char>(c));
        }
    }
    return word + '"';
}

/// The text for people to read, in a file whose next line may be a command.
std::string ForReaders(std::string text) {
    std::erase_if(text, [](unsigned char c) { return c < ' ' || c == '\\' || c == '%'; });
    return text;
}

std::string Date(int64_t unixMs) {
    const std::time_t seconds = unixMs / 1000;
    char text[32];
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S UTC", std::gmtime(&seconds));
    return text;
}

}  // namespace

SystemReminders::SystemReminders(const fs::path& data, fs::path units)
    : _data(fs::weakly_canonical(data)),
      _units(std::move(units)),
      _mark("-" + ContentHash(_data.string()).substr(0, 8)) {}

bool SystemReminders::IsAvailable() {
    const char* folder = std::getenv("XDG_RUNTIME_DIR");
    std::error_code error;
    return folder && fs::exists(fs::path(folder) / "systemd/private", error);
}

fs::path SystemReminders::UserUnits() {
    const char *folder = std::getenv("XDG_CONFIG_HOME"), *home = std::getenv("HOME");
    return (folder && *folder ? fs::path(folder) : fs::path(home ? home : ".") / ".config") / "systemd/user";
}

void SystemReminders::Keep(const std::vector<Reminder>& reminders, const std::string& description) {
    const fs::path wanted = _units / "timers.target.wants";
    std::error_code error;
    for (const fs::path& folder : {wanted, _units}) {
        std::vector<fs::path> old;
        for (const auto& file : fs::directory_iterator(folder, error)) {
            const std::string name = file.path().stem();
            if (name.starts_with("vantrel-") && name.ends_with(_mark)) old.push_back(file.path());
        }
        for (const fs::path& file : old) fs::remove(file, error);
    }

    // This goes on when the game ends, and a player may start it only to close it again. It also takes away
    // what still lies on the desktop.
    std::vector<std::string> command{"sh", "-c",
                                     "exec > /dev/null 2>&1; systemctl --user stop \"$0\"; systemctl --user "
                                     "daemon-reload; [ $# = 0 ] || systemctl --user start \"$@\"",
                                     "vantrel-*" + _mark + ".*"};
    std::map<std::string, Reminder> planned;
    std::map<std::string, int> counts;
    for (const Reminder& reminder : reminders) {
        const std::string name =
            "vantrel-" + reminder.channel + "-" + std::to_string(counts[reminder.channel]++) + _mark;
        const std::string unit = "[Unit]\nDescription=" + ForReaders(description) + "\n";
        WriteFile(_units / (name + ".service"), unit + TryAgain + Start + ForCommand(OwnProgram()) +
                                                    " --remind " + name + " --data " +
                                                    ForCommand(_data.string()) + "\nKillSignal=SIGINT\n");
        WriteFile(_units / (name + ".timer"), unit + "\n[Timer]\nOnCalendar=" + Date(reminder.time) +
                                                  "\nPersistent=true\n\n[Install]\nWantedBy=timers.target\n");
        fs::create_directories(wanted, error);
        fs::create_symlink(_units / (name + ".timer"), wanted / (name + ".timer"), error);
        command.push_back(name + ".timer");
        planned[name] = reminder;
    }
    WriteFile(_data / PlannedFile, ToJson(planned));
    ChildProcess(std::move(command));
}

int ShowReminder(const fs::path& data, const std::string& name) {
    std::map<std::string, Reminder> planned;
    if (!FromJson(ReadFile(data / PlannedFile).value_or("{}"), planned) || !planned.contains(name)) return 0;
    if (FolderLock(data).IsTaken()) return 0;
    const Reminder& reminder = planned[name];
    Notification shown(reminder.title, reminder.text);
    const int code = shown.WaitForEnd();
    // As a program of its own: what the timer has started ends as soon as the game clears the desktop.
    if (shown.WasTouched())
        ChildProcess(
            {"systemd-run", "--user", "--collect", "--quiet", OwnProgram(), "--data", data, reminder.Link()})
            .Wait();
    return code;
}

}  // namespace vantrel
