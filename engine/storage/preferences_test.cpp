#include "engine/storage/preferences.h"

#include <gtest/gtest.h>

#include "engine/storage/files.h"
#include "test_support/log_recorder.h"
#include "test_support/temp_folder.h"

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
        EXPECT_TRUE(preferences.Save());
        preferences.SetInt("launches", 8);  // never saved
    }
    const Preferences read(file);
    EXPECT_EQ(read.GetInt("launches"), -3);
    EXPECT_EQ(read.GetFloat("volume"), 1.0f);
    EXPECT_EQ(read.GetText("name"), "\"Aoi\" \xef\xbf\xbd");
    EXPECT_FALSE(read.Has("gone"));
    EXPECT_EQ(read.GetInt("name", 5), 5);
}

TEST(PreferencesTest, ASpoiltFileCostsOneSave) {
    const TempFolder folder;
    const auto file = folder.path / "preferences.json";
    Preferences preferences(file);
    for (int level = 1; level <= 2; ++level) {
        preferences.SetInt("level", level);
        preferences.Save();
    }
    for (const char* spoilt : {"{\"level\":", "[]", ""}) {
        const LogRecorder log;
        WriteFile(file, spoilt);
        EXPECT_EQ(Preferences(file).GetInt("level"), 1) << spoilt;
        EXPECT_EQ(log.Count(LogType::Warning), 1);
    }
}

TEST(PreferencesTest, AFolderThatCantBeWrittenIsReported) {
    const LogRecorder log;
    const TempFolder folder;
    WriteFile(folder.path / "file", "");
    Preferences preferences(folder.path / "file" / "preferences.json");
    preferences.SetInt("a", 1);
    EXPECT_FALSE(preferences.Save());
    EXPECT_EQ(log.Count(LogType::Error), 1);
}

}  // namespace
}  // namespace vantrel
