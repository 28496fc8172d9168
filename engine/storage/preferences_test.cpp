#include "engine/storage/preferences.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include "engine/storage/files.h"
#include "engine/storage/folder_lock.h"
#include "engine/storage/protected_storage.h"
#include "test_support/full_disk.h"
#include "test_support/log_recorder.h"
#include "test_support/temp_folder.h"

/// Some disks know no rights. This one takes the place of the system's for everything in this program.
static bool hasRights = true;
extern "C" int fchmod(int file, mode_t rights) noexcept {
    if (hasRights) return static_cast<int>(syscall(SYS_fchmod, file, rights));
    errno = EPERM;
    return -1;
}

namespace vantrel {
namespace {

TEST(PreferencesTest, ValuesComeBackAsTheyWereSaved) {
    const TempFolder folder;
    const auto file = folder.path / "deep" / "preferences.json";
    {
        Preferences preferences(file);
        preferences.SetInt("launches", -3);
        preferences.SetFloat("volume", 1);
        preferences.SetText("name", "\"Aoi\" \xff");
        preferences.SetInt("gone", 1);
        preferences.Delete("gone");
        EXPECT_TRUE(preferences.SaveNow());
        preferences.SetInt("launches", 8);  // never saved
    }
    Preferences read(file);
    EXPECT_EQ(read.GetInt("launches"), -3);
    EXPECT_EQ(read.GetFloat("volume"), 1.0f);
    EXPECT_EQ(read.GetText("name"), "\"Aoi\" \xef\xbf\xbd");
    EXPECT_FALSE(read.Has("gone"));
    EXPECT_EQ(read.GetInt("name", 5), 5);
    read.Delete("name");
    EXPECT_TRUE(read.SaveNow());
    EXPECT_FALSE(Preferences(file).Has("name"));
}

TEST(PreferencesTest, WritesOnceAFrame) {
    const TempFolder folder;
    const auto file = folder.path / "preferences.json";
    {
        Preferences preferences(file);
        for (int coins = 1; coins <= 3; ++coins) {
            preferences.SetInt("coins", coins);
            preferences.Save();
        }
        EXPECT_FALSE(std::filesystem::exists(file));
        preferences.WriteIfAsked();
        EXPECT_EQ(Preferences(file).GetInt("coins"), 3);
        preferences.SetInt("coins", 4);
        preferences.WriteIfAsked();  // nobody has asked
        EXPECT_EQ(Preferences(file).GetInt("coins"), 3);
        preferences.Save();
    }
    EXPECT_EQ(Preferences(file).GetInt("coins"), 4) << "the last frame has no other after it";
}

TEST(PreferencesTest, ASpoiltFileCostsOneSave) {
    const TempFolder folder;
    const auto file = folder.path / "preferences.json";
    Preferences preferences(file);
    for (int level = 1; level <= 2; ++level) {
        preferences.SetInt("level", level);
        preferences.SaveNow();
    }
    for (const char* spoilt : {"{\"level\":", "{}", "[]", ""}) {
        const LogRecorder log;
        WriteFile(file, spoilt);
        EXPECT_EQ(Preferences(file).GetInt("level"), 1) << spoilt;
        EXPECT_EQ(log.Count(LogType::Warning), 1);
    }
    preferences.DeleteAll();
    EXPECT_TRUE(preferences.SaveNow());
    Preferences begunAnew(file);
    EXPECT_FALSE(begunAnew.Has("level"));
    EXPECT_FALSE(begunAnew.TakeLoss());
}

/// After each crash the player gets the best text that is left.
TEST(KeptFileTest, ASpoiltFileNeverTakesThePlaceOfASoundOne) {
    const LogRecorder log;
    const TempFolder folder;
    const auto path = folder.path / "kept", previous = folder.path / "kept.previous";
    const auto makesSense = [](const std::string& text) { return text.starts_with("good"); };
    const auto found = [&] {
        std::string last;
        KeptFile(path).Read([&](const std::string& text) { return makesSense(last = text); });
        return last;
    };
    KeptFile first(path);
    EXPECT_EQ(first.Read(makesSense), KeptFile::Found::Nothing);
    first.Write("good 1");
    first.Write("good 2");
    EXPECT_EQ(ReadFile(previous), "good 1");

    WriteFile(path, "spoilt");
    KeptFile second(path);
    EXPECT_EQ(second.Read(makesSense), KeptFile::Found::Previous);
    EXPECT_EQ(ReadFile(folder.path / "kept.unreadable"), "spoilt");
    const FullDisk disk(path);
    EXPECT_FALSE(second.Write("good 3"));
    EXPECT_EQ(found(), "good 1");
    disk.MakeRoom();
    second.Write("good 3");
    EXPECT_EQ(ReadFile(previous), "good 1");
    second.Write("good 4");
    EXPECT_EQ(ReadFile(previous), "good 3");
    std::filesystem::remove(path);  // a crash between the two names
    EXPECT_EQ(found(), "good 3");

    WriteFile(path, "spoilt again");
    WriteFile(previous, "");
    EXPECT_EQ(KeptFile(path).Read(makesSense), KeptFile::Found::OnlyUnreadable);
    EXPECT_EQ(ReadFile(folder.path / "kept.unreadable"), "spoilt");
    EXPECT_EQ(ReadFile(folder.path / "kept.unreadable2"), "spoilt again");
}

/// It may belong to another user since it was copied, or lie in a folder that is out of reach for a moment.
TEST(KeptFileTest, WhatCantBeOpenedIsLeftAlone) {
    const LogRecorder log;
    const TempFolder folder;
    const auto path = folder.path / "kept";
    const auto read = [&path](std::string& text) {
        return KeptFile(path).Read([&text](const std::string& found) { return !(text = found).empty(); });
    };
    std::string text;
    {
        KeptFile file(path);
        for (const char* level : {"level 46", "level 47"}) file.Write(level);
        rlimit usual{};
        getrlimit(RLIMIT_NOFILE, &usual);
        const rlimit none{0, usual.rlim_max};
        setrlimit(RLIMIT_NOFILE, &none);
        EXPECT_THROW(read(text), std::runtime_error);
        setrlimit(RLIMIT_NOFILE, &usual);
    }
    EXPECT_EQ(read(text), KeptFile::Found::Newest);
    EXPECT_EQ(text, "level 47");

    std::filesystem::rename(path, folder.path / "elsewhere");
    std::filesystem::create_symlink(folder.path / "elsewhere", path);
    EXPECT_EQ(read(text), KeptFile::Found::Newest);
    std::filesystem::remove(folder.path / "elsewhere");  // a disk that isn't there yet
    EXPECT_THROW(read(text), std::runtime_error);
    std::filesystem::remove(path);
    std::filesystem::create_directory(path);
    EXPECT_EQ(read(text), KeptFile::Found::Previous);
    EXPECT_TRUE(std::filesystem::is_directory(folder.path / "kept.unreadable"));
}

/// Two computers share the folder, and the game was left open on both.
TEST(KeptFileTest, WhatSomebodyElseHasWrittenGetsAnotherName) {
    const LogRecorder log;
    const TempFolder folder;
    const auto path = folder.path / "kept";
    const auto anything = [](const std::string&) { return true; };
    KeptFile here(path);
    for (const char* level : {"level 46", "level 47"}) here.Write(level);
    KeptFile there(path);
    there.Read(anything);
    EXPECT_TRUE(there.Write("level 60"));
    EXPECT_EQ(log.Count(LogType::Warning), 0) << "it was read before";

    const FullDisk disk(path);
    for (int i = 0; i < 3; ++i) EXPECT_FALSE(here.Write("level 48"));
    EXPECT_EQ(ReadFile(path), "level 60");
    disk.MakeRoom();
    for (const char* level : {"level 48", "level 49"}) EXPECT_TRUE(here.Write(level));
    EXPECT_EQ(ReadFile(path), "level 49");
    EXPECT_EQ(ReadFile(folder.path / "kept.previous"), "level 48");
    EXPECT_EQ(ReadFile(folder.path / "kept.other"), "level 60");
    EXPECT_FALSE(std::filesystem::exists(folder.path / "kept.other2"));
    for (int turn = 0; turn < 30; ++turn) EXPECT_TRUE((turn % 2 ? here : there).Write(std::to_string(turn)));
    const std::filesystem::directory_iterator files(folder.path);
    EXPECT_EQ(std::distance(begin(files), end(files)), 2 + 9);
    EXPECT_EQ(ReadFile(folder.path / "kept.other9"), "28");
    EXPECT_EQ(ReadFile(folder.path / "kept.other"), "level 60");
}

TEST(FilesTest, ASecondNameIsACopyWhereThereCanBeNone) {
    const TempFolder folder;
    const auto path = folder.path / "kept";
    const auto second = "/dev/shm" / folder.path.filename();  // another disk, as a rule
    WriteFile(path, "one");
    for (const char* text : {"two", "three"}) EXPECT_TRUE(WriteFile(path, text, second));
    EXPECT_EQ(ReadFile(second), "two");
    hasRights = false;
    EXPECT_TRUE(KeepAs(path, second));
    hasRights = true;
    EXPECT_EQ(ReadFile(second), "three");
    EXPECT_FALSE(KeepAs(folder.path / "nothing", second));
    EXPECT_EQ(ReadFile(second), "three");
    std::filesystem::remove(second);
}

TEST(FolderLockTest, TheSecondToComeCanOnlyLeaveAMessage) {
    const LogRecorder log;
    const TempFolder folder;
    {
        FolderLock first(folder.path / "data");
        const FolderLock second(folder.path / "data");
        EXPECT_FALSE(first.IsTaken());
        EXPECT_TRUE(second.IsTaken());
        EXPECT_TRUE(first.TakeMessages().empty());
        second.LeaveMessage("");
        second.LeaveMessage("vantrel://" + std::string(2000, 'x'));
        const std::vector<std::string> messages = first.TakeMessages();
        ASSERT_EQ(messages.size(), 2u);
        EXPECT_EQ(messages[1].size(), 2010u);
        second.LeaveMessage("vantrel://late");
    }
    FolderLock next(folder.path / "data");
    EXPECT_FALSE(next.IsTaken());
    EXPECT_TRUE(next.TakeMessages().empty());
    EXPECT_FALSE(std::filesystem::exists(folder.path / "data/lock.aside"));
    WriteFile(folder.path / "file", "");
    EXPECT_FALSE(FolderLock(folder.path / "file").IsTaken());
}

TEST(FolderLockTest, TheSecondToComeWaitsForAnAnswer) {
    using namespace std::chrono_literals;
    const TempFolder folder;
    auto first = std::make_unique<FolderLock>(folder.path);
    FolderLock second(folder.path), third(folder.path);
    second.LeaveMessage("");
    EXPECT_FALSE(second.AwaitAnswer(50ms)) << "the first one hangs";
    EXPECT_EQ(first->TakeMessages().size(), 1u);
    EXPECT_TRUE(second.AwaitAnswer(50ms));
    EXPECT_TRUE(second.IsTaken());

    second.LeaveMessage("too late");
    first = nullptr;
    EXPECT_TRUE(second.AwaitAnswer(50ms));
    EXPECT_FALSE(second.IsTaken());
    EXPECT_TRUE(second.TakeMessages().empty());
    third.LeaveMessage("for the second");
    EXPECT_EQ(second.TakeMessages(), std::vector<std::string>{"for the second"});
}

/// A saved game from somebody else may hold anything that an archive can hold.
TEST(FolderLockTest, NothingThatTheGameWritesOrDeletesLiesOutsideOfTheFolder) {
    namespace fs = std::filesystem;
    const LogRecorder log;
    for (const std::string kind : {"link", "other name", "pipe", "folder", "file"}) {
        SCOPED_TRACE(kind);
        const TempFolder folder;
        const auto documents = folder.path / "documents", data = folder.path / "data";
        const auto letter = documents / "letter";
        const std::string text = "Dear Aoi";
        WriteFile(letter, text);
        fs::create_directories(data / "Logs");
        for (const char* name : {"lock", "preferences.json.new", "preferences.json", "Logs/last"}) {
            if (kind == "link") fs::create_symlink(letter, data / name);
            if (kind == "other name") fs::create_hard_link(letter, data / name);
            if (kind == "pipe") mkfifo((data / name).c_str(), 0600);
            if (name != std::string("lock")) continue;
            if (kind == "folder") WriteFile(data / name / "file", text);
            if (kind == "file") WriteFile(data / name, text);
        }
        fs::create_directory_symlink(documents, data / "AssetBundles");
        fs::create_symlink(letter, data / "crash.txt");
        fs::create_directory_symlink(documents, data / "photos");  // the player's own, in a folder for more
        const auto linked = folder.path / "linked";
        fs::create_directory_symlink(data, linked);

        const FolderLock first(linked), second(linked);
        EXPECT_FALSE(first.IsTaken());
        EXPECT_TRUE(second.IsTaken());
        second.LeaveMessage("vantrel://");
        for (int i = 0; i < 2; ++i) EXPECT_TRUE(WriteFile(linked / "preferences.json", "{}"));
        EXPECT_EQ(ReadFile(data / "preferences.json"), "{}");
        EXPECT_EQ(ReadFile(letter), text);
        for (const char* name : {"AssetBundles", "crash.txt"})
            EXPECT_FALSE(fs::exists(fs::symlink_status(data / name))) << name;
        EXPECT_TRUE(fs::exists(data / "photos/letter"));
        if (kind == "folder") {
            EXPECT_EQ(ReadFile(data / "lock.aside/file"), text);
        }
        if (kind == "file") {
            EXPECT_EQ(ReadFile(data / "lock.aside"), text);
        }
        EXPECT_EQ(fs::exists(fs::symlink_status(data / "Logs/last")), kind == "other name");
    }
}

TEST(ProtectedStorageTest, OnlyItsOwnerReadsItAndNothingForgottenStays) {
    const TempFolder folder;
    const std::filesystem::path file = folder.path / "credentials.json";
    {
        ProtectedStorage storage(file);
        EXPECT_TRUE(storage.Keep("player", "a key"));
        EXPECT_TRUE(storage.Keep("network", "a token"));
    }
    ProtectedStorage storage(file);
    EXPECT_EQ(storage.Read("player"), "a key");
    EXPECT_EQ(storage.Read("network"), "a token");
    EXPECT_EQ(std::filesystem::status(file).permissions(),
              std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
    storage.Forget("network");
    EXPECT_FALSE(storage.Has("network"));
    for (const auto& left : std::filesystem::directory_iterator(folder.path))
        EXPECT_EQ(ReadFile(left.path())->find("a token"), std::string::npos) << left.path();
    EXPECT_EQ(ProtectedStorage(file).Read("player"), "a key");
}

TEST(ProtectedStorageTest, WhatAFullDiskRefusesIsWrittenLater) {
    const LogRecorder log;
    const TempFolder folder;
    const std::filesystem::path file = folder.path / "credentials.json";
    ProtectedStorage storage(file);
    for (const char* token : {"old", "a token"}) EXPECT_TRUE(storage.Keep("network", token));
    const FullDisk disk(file);
    EXPECT_FALSE(storage.Keep("player", "a key"));
    storage.Forget("network");
    storage.TryAgain();
    disk.MakeRoom();
    storage.TryAgain();
    EXPECT_EQ(ProtectedStorage(file).Read("player"), "a key");
    for (const auto& left : std::filesystem::directory_iterator(folder.path))
        EXPECT_EQ(ReadFile(left.path())->find("a token"), std::string::npos) << left.path();

    {
        ProtectedStorage closed(file);
        const FullDisk fullAgain(file);  // has room again just before the storage ends
        EXPECT_FALSE(closed.Keep("player", "another key"));
    }
    EXPECT_EQ(ProtectedStorage(file).Read("player"), "another key");
}

TEST(PreferencesTest, AFolderThatCantBeWrittenIsReported) {
    const LogRecorder log;
    const TempFolder folder;
    WriteFile(folder.path / "file", "");
    Preferences preferences(folder.path / "file" / "preferences.json");
    preferences.SetInt("a", 1);
    EXPECT_FALSE(preferences.SaveNow());
    EXPECT_EQ(log.Count(LogType::Error), 1);
}

}  // namespace
}  // namespace vantrel
