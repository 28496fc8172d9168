#include <gtest/gtest.h>

#include "engine/audio/audio_clip.h"
#include "engine/audio/mixer.h"
#include "engine/audio/score.h"
#include "engine/bundles/assets.h"
#include "engine/bundles/bundle_writer.h"
#include "engine/device/device.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/views/component_registry.h"
#include "engine/views/view_files.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/content/bundle_manifest.h"
#include "framework/core/client_version_utils.h"
#include "framework/core/debugger.h"
#include "framework/flow/ab_testing_service.h"
#include "framework/flow/time_utils.h"
#include "framework/platform/advertising_info.h"
#include "framework/platform/device_service.h"
#include "framework/platform/localization_service.h"
#include "framework/platform/sound_player.h"
#include "framework/platform/sound_service.h"
#include "framework/platform/vibrate_service.h"
#include "framework/platform/vibration_service.h"
#include "test_support/core_services.h"
#include "test_support/log_recorder.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

class PlatformTest : public testing::Test {
protected:
    PlatformTest() {
        BundleWriter bundle;
        BundleManifest manifest;
        manifest.Model().set_hash("1");
        bundle.AddData("manifest", "Embedded", manifest.Encode());
        for (const char* name : {"a", "b", "femalehi"}) {
            bundle.AddData(
                "sounds", name,
                RenderScore(R"({"loop":true,"tracks":[{"instrument":"flute","notes":"A4:1"}]})", nullptr));
        }
        bundle.AddData(
            "texts", "English",
            R"({"LocalizedStrings":[{"Key":"lives","Value":"You have { 0 } lives"},{"Key":"odd","Value":"{a"}]})");
        bundle.AddData("texts", "German", R"({"LocalizedStrings":[{"Key":"lives","Value":"{0} Leben"}]})");
        bundle.AddData("texts", "Broken", "{");
        bundle.AddData("texts", "Empty", R"({"LocalizedTexts":[{"Key":"lives","Value":"{0} vies"}]})");
        bundle.AddData("views", "Stones",
                       R"({"AudioSourcePlayer": {"_audioClips": [{"Clip": "a", "Delay": 0.5}]}})");
        WriteFile(folder.path / "resources", bundle.Finish());
        assets.Open(folder.path / "resources");
        core.assets.data["config/Common/AssetBundlesConfig"] = "{}";
        core.assets.data["config/Common/SoundConfig"] = "{}";
        core.assets.data["config/Common/DeviceServiceConfig"] = "{}";
        core.assets.data["config/Common/LocalizationConfig"] =
            R"({"DefaultLanguage":"EN","VocabularyInfos":[["EN","English"],["DE","German"],["XX","Broken"],["FR","Empty"],["ES","Spanish"]]})";
        auto& content = core.services.Inject<AssetBundlesService>(
            std::make_shared<AssetBundlesService>(assets, views, scene, device));
        content.InitializeManifest();
        Step(0.1f, 2);
    }
    ~PlatformTest() override { core.services.DisposeAllServices(); }

    void Step(float seconds, int times = 1) {
        for (int i = 0; i < times; ++i) {
            core.Step(seconds);
            mixer.Step(seconds);
        }
    }
    int Loudness() {
        int loudest = 0;
        Step(0.05f);  // changes are soft
        for (int i = 0; i < 6; ++i) {
            Step(0.05f);
            for (const int16_t sample : mixer.LastSamples()) loudest = std::max<int>(loudest, sample);
        }
        return loudest;
    }

    TempFolder folder;
    CoreServices core;
    Assets assets;
    ComponentRegistry classes;
    ViewFiles views{assets, classes};
    Scene scene{Engine{.clock = &core.clock, .assets = &assets}};
    Device device{{folder.path, folder.path}, {}};
    Mixer mixer{Mixer::Output::Memory};
};

TEST_F(PlatformTest, MusicChangesFromOnePieceToTheNext) {
    auto& sound = core.services.Inject<SoundService>(std::make_shared<SoundService>(mixer, core.preferences));
    const AudioClip *a = assets.FindSound("a"), *b = assets.FindSound("b");
    sound.PlayMusic(a);
    Step(0.1f, 25);
    sound.PlayMusic(b);
    Step(0.1f, 3);
    EXPECT_EQ(sound.GetCurrentMusicClip(), "a");
    Step(0.1f, 4);
    EXPECT_EQ(sound.GetCurrentMusicClip(), "b");
    // Back before the change is done: the old piece stays.
    sound.PlayMusic(a);
    Step(0.1f, 2);
    sound.PlayMusic(b);
    Step(0.1f, 30);
    EXPECT_EQ(sound.GetCurrentMusicClip(), "b");
    // Neither does the player's volume hold up the change.
    sound.PlayMusic(a);
    Step(0.1f);
    sound.ChangeMusicVolume(0.5f, 0);
    Step(0.1f, 6);
    EXPECT_EQ(sound.GetCurrentMusicClip(), "a");
    sound.PlayMusic(b);
    // An earlier, slower load does not win.
    sound.LoadAndPlayMusic("a");
    EXPECT_EQ(sound.WantedMusicClip(), "a");
    sound.PlayMusic(b);
    Step(0.1f, 30);
    EXPECT_EQ(sound.GetCurrentMusicClip(), "b");
    sound.LoadAndPlayMusic("nowhere");
    Step(0.1f);
    EXPECT_EQ(sound.WantedMusicClip(), "b");
    sound.StopMusic();
    Step(0.1f, 10);
    EXPECT_EQ(sound.GetCurrentMusicClip(), "");
    sound.PlayMusic(b);
    Step(0.1f);
    EXPECT_EQ(sound.GetCurrentMusicClip(), "b");
}

TEST_F(PlatformTest, MusicStepsBackForAWhile) {
    auto& sound = core.services.Inject<SoundService>(std::make_shared<SoundService>(mixer, core.preferences));
    sound.PlayMusic(assets.FindSound("a"));
    Step(0.1f, 25);
    const int usual = Loudness();
    sound.DuckMusic(2);
    sound.DuckMusic(1);  // it would end before the first one does
    Step(0.1f, 13);
    EXPECT_LT(Loudness(), usual / 2);
    Step(0.1f, 20);
    EXPECT_NEAR(Loudness(), usual, usual / 20);
}

TEST_F(PlatformTest, SwitchesAndMutesAreKept) {
    auto& sound = core.services.Inject<SoundService>(std::make_shared<SoundService>(mixer, core.preferences));
    sound.PlaySoundClip(assets.FindSound("a"));
    EXPECT_GT(Loudness(), 1000);
    sound.SetSoundEnabled(false);
    sound.PlaySoundClip(assets.FindSound("b"));
    EXPECT_LT(Loudness(), 10);
    EXPECT_EQ(core.preferences.GetInt("SoundEnabled", 7), 0);
    sound.PlayMusic(assets.FindSound("a"));
    Step(0.1f, 25);
    const int inflictor = 0;
    sound.SetForceMuteMusic(&inflictor, true);
    sound.SetMusicEnabled(true);
    EXPECT_LT(Loudness(), 10);
    sound.SetForceMuteMusic(&inflictor, false);
    EXPECT_GT(Loudness(), 1000);
    sound.ChangeMusicVolume(0.2f, 0);
    sound.ChangeSfxVolume(0.4f);
    sound.ChangeVoiceVolume(0.6f);
    EXPECT_FLOAT_EQ(core.preferences.GetFloat("musicUserVolume"), 0.2f);
    EXPECT_FLOAT_EQ(core.preferences.GetFloat("sfxUserVolume"), 0.4f);
    EXPECT_FLOAT_EQ(core.preferences.GetFloat("voiceUserVolume"), 0.6f);
}

TEST_F(PlatformTest, SourcesOfSoundThatIsSwitchedOffAreSilent) {
    core.assets.data["config/Common/SoundConfig"] = R"({"IsEnabled": false})";
    auto& sound = core.services.Inject<SoundService>(std::make_shared<SoundService>(mixer, core.preferences));
    const auto source = sound.AcquireSoundSource();
    source->Play(assets.FindSound("a"));
    EXPECT_LT(Loudness(), 10);
}

TEST_F(PlatformTest, ViewsPlayTheirSounds) {
    auto& sound = core.services.Inject<SoundService>(std::make_shared<SoundService>(mixer, core.preferences));
    classes.Add({&ClassOf<AudioSourcePlayer>()});
    auto& stones = *views.Create(scene, "Stones", nullptr)->Get<AudioSourcePlayer>();
    stones.SetDuration(0.6f).PlaySoundByName("a");
    EXPECT_LT(Loudness(), 10) << "it comes later";
    Step(0.1f, 4);
    EXPECT_GT(Loudness(), 1000) << "its time counts from when it is heard";
    Step(0.1f);
    EXPECT_LT(Loudness(), 10) << "the clip itself lasts a second";
    stones.PlaySound(7);
    sound.SetSoundEnabled(false);
    stones.PlaySound(0);
    Step(0.1f, 7);
    sound.SetSoundEnabled(true);
    EXPECT_LT(Loudness(), 10) << "what was asked for in silence does not come later";
    stones.PlayRandomMusic(1);
    EXPECT_EQ(sound.WantedMusicClip(), "") << "there is one clip";
    stones.PlayMusic(0);
    EXPECT_EQ(sound.WantedMusicClip(), "a");
}

TEST_F(PlatformTest, TextsFollowTheLanguage) {
    const LogRecorder log;
    auto& texts =
        core.services.Inject<LocalizationService>(std::make_shared<LocalizationService>(core.preferences));
    int changes = 0;
    const Subscription kept = texts.OnChangedLanguage.Add([&] { ++changes; });
    EXPECT_EQ(texts.Translate("lives"), "lives");
    std::string ends;
    texts.LoadSelectedOrDefaultLanguage(
        [&](const Result& result) { ends += result.Success() ? "ok " : "no "; });
    texts.SetLanguage("DE");  // while the first one is on its way
    Step(0.1f, 2);
    EXPECT_EQ(texts.Translate("lives", std::vector<std::string>{"3"}), "3 Leben");
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(core.preferences.GetText("LastSelectedLanguage"), "DE");
    texts.SetLanguage("IT");
    EXPECT_EQ(texts.Translate("lives", std::vector<std::string>{"3"}), "You have 3 lives");
    EXPECT_EQ(texts.Translate("odd"), "");
    EXPECT_EQ(texts.Translate("{x} unknown", {Variable{"x", "An"}}), "An unknown");
    for (const char* unreadable : {"XX", "FR"}) {
        core.preferences.SetText("LastSelectedLanguage", unreadable);
        texts.LoadSelectedOrDefaultLanguage(
            [&](const Result& result) { ends += result.Success() ? "ok " : "no "; });
        Step(0.1f, 2);
    }
    EXPECT_EQ(ends, "ok no no ");
    for (const char* text : {"{}", "a}{", "{{a}}", "{a"}) EXPECT_EQ(FormatVariables(text, {}), "") << text;
}

TEST_F(PlatformTest, WhatNewerTextsLackComesFromTheGamesOwn) {
    const auto write = [&](const char* file, const std::string& texts) {
        BundleWriter bundle;
        bundle.AddData("texts", "Spanish", R"({"LocalizedStrings":[)" + texts + "]}");
        WriteFile(folder.path / file, bundle.Finish());
        return folder.path / file;
    };
    assets.Open(write("own", R"({"Key":"shop","Value":"tienda"},{"Key":"lives","Value":"vidas"})"));
    assets.UseNewer({write("newer", R"({"Key":"lives","Value":"vidas nuevas"})")});
    auto& texts =
        core.services.Inject<LocalizationService>(std::make_shared<LocalizationService>(core.preferences));
    texts.SetLanguage("ES");
    Step(0.1f, 2);
    EXPECT_EQ(texts.Translate("lives"), "vidas nuevas");
    EXPECT_EQ(texts.Translate("shop"), "tienda");
}

TEST_F(PlatformTest, NobodyWaitsLongForAnAdvertisingIdentifier) {
    std::string told;
    AdvertisingInfo::Answer answer;
    const auto ask = [&](AdvertisingInfo& info) {
        info.RequestAdvertisingIdentifierAsync(
            [&](const ResultOf<std::string>& id) { told += "[" + id.Data + "]"; });
    };
    AdvertisingInfo none(core.timers), slow(core.timers, [&](AdvertisingInfo::Answer later) {
        answer = std::move(later);
        return true;
    });
    ask(none);
    EXPECT_EQ(told, "");
    Step(0.1f, 1);
    EXPECT_EQ(told, "[]");
    ask(slow);
    Step(0.1f, 29);
    EXPECT_EQ(told, "[]");
    Step(0.1f, 2);
    answer("late", "");
    EXPECT_EQ(told, "[][]");
    ask(slow);
    answer("id", "");
    Step(0.1f, 40);
    EXPECT_EQ(told, "[][][id]");
}

TEST_F(PlatformTest, TellsOfShortMemoryWhoeverWantsToKnow) {
    auto& flags =
        core.services.Inject<ABTestingService>(std::make_shared<ABTestingService>(core.preferences));
    DeviceService service(device, core.preferences, core.clock, "seed");
    service.Init(core.services, core.configs);
    std::string told;
    const Subscription kept = Debugger::OnErrorReceived.Add(
        [&](std::string_view message, std::string_view metaData, std::string_view) {
            told.append(message).append("\n").append(metaData);
        });
    device.OnLowMemory.Raise();
    EXPECT_EQ(told, "");
    flags.InitFlags({{"send_low_memory_error", true}, {"unload_unused_assets_after_low_memory", true}});
    Step(1, 65);
    device.OnLowMemory.Raise();
    EXPECT_TRUE(told.starts_with("Low memory alert!\nTime since start: 01m:05s\n")) << told;
}

TEST_F(PlatformTest, DeviceAndVibration) {
    EXPECT_EQ(ClientVersionUtils::Version("1.2.3"), "1002003");
    EXPECT_EQ(ClientVersionUtils::Version("2.10"), "2010");
    const auto start = [&] {
        return std::make_shared<DeviceService>(device, core.preferences, core.clock, "seed");
    };
    const auto first = start();
    const std::string id = first->GetLocalPlayerID();
    const std::string made = id.substr(id.rfind('_') + 1);  // in 100 ns since the year 1, by the local clock
    EXPECT_NEAR(std::stod(made), static_cast<double>(ToTicks(ToUnixMs(core.clock.UtcNow()))),
                14 * 3600 * 1e7);
    first->Init(core.services, core.configs);
    EXPECT_TRUE(first->ProbablyNew());
    const auto second = start();
    second->Init(core.services, core.configs);
    EXPECT_FALSE(second->ProbablyNew());
    EXPECT_EQ(second->GetLocalPlayerID(), id);

    core.assets.data["config/FeatureConfigs/VibrationServiceConfig"] =
        R"({"_multiplier":1.5,"VibrationConfigs":[[2,25],[2,99]]})";
    auto& motor =
        core.services.Inject<VibrateService>(std::make_shared<VibrateService>(device, core.preferences));
    auto& vibration = core.services.Inject<VibrationService>(std::make_shared<VibrationService>());
    const LogRecorder log;
    vibration.Vibrate(VibrationTarget::TileMatch);
    vibration.Vibrate(VibrationTarget::PlayLevel);
    EXPECT_EQ(log.Count(LogType::Log, "vibrates for 38 ms"), 1);
    motor.SetVibrateEnabled(false);
    vibration.Vibrate(VibrationTarget::TileMatch);
    EXPECT_EQ(log.Count(LogType::Log, "vibrates"), 1);
    EXPECT_EQ(VibrationTargetFromName("EndGameSummaryStrong"), VibrationTarget::EndGameSummaryStrong);
}

}  // namespace
}  // namespace vantrel
