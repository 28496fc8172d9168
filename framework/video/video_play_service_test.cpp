/*
 * Runs the service with a mixer that plays into memory, a small local server and frames stepped by
 * hand. It is judged by the events it raises, which the fixture gathers as text, by the objects in
 * the scene and by the samples that the mixer puts out. The tests follow the choice of address and
 * quality, the life of the default view, music that gives way to a video, a listener that closes a
 * channel during its own error, and the reasons given for videos that can't be played.
 */
#include "framework/video/video_play_service.h"

#include <gtest/gtest.h>

#include "engine/audio/audio_clip.h"
#include "engine/audio/mixer.h"
#include "engine/audio/score.h"
#include "engine/video/video_writer.h"
#include "framework/core/debugger.h"
#include "framework/platform/sound_service.h"
#include "test_support/log_recorder.h"
#include "test_support/screen_services.h"
#include "test_support/small_server.h"

namespace vantrel {
namespace {

/// Two seconds without a sound.
std::string Video() {
    // Twenty frames at ten a second make the two seconds; a frame is 32 by 32 pixels of four
    // bytes.
    VideoWriter writer({32, 32}, 10);
    for (int frame = 0; frame < 20; ++frame) writer.Add({{32, 32}, std::vector<uint8_t>(32 * 32 * 4, 90)});
    return writer.Finish();
}

// Members are built in the order of their declaration, so the scene in core exists before begin is
// created in it. The constructor body then sets the configurations and injects the services.
class VideoPlayServiceTest : public testing::Test {
protected:
    VideoPlayServiceTest() {
        // Set before the services are injected, so the settings are there whenever they are first
        // asked for.
        core.assets.data["config/Common/VideoPlayConfig"] =
            R"({"CdnUrl":"https://videos.test","FileExt":"ogv","_defaultPrefab":"Cinema"})";
        core.assets.data["config/Common/SoundConfig"] = R"({"MusicFadeInDuration":0})";
        core.services.Inject<SoundService>(std::make_shared<SoundService>(mixer, core.preferences));
        videos = &core.services.Inject<VideoPlayService>(
            std::make_shared<VideoPlayService>(core.views, core.scene));
        failed = videos->OnError.Add([this](VideoChannel* channel, const std::string& report) {
            events += (channel ? channel->ChannelUniqueId : "none") + ": " + report + "\n";
        });
        looped = videos->OnLoopPointReached.Add(
            [this](VideoChannel* channel) { events += channel->ChannelUniqueId + " is over\n"; });
        begin.FileName = "intro";
    }
    ~VideoPlayServiceTest() override { core.services.DisposeAllServices(); }

    // Moves the game and the mixer by the same time, so that picture and sound stay together.
    void Step(float seconds) {
        core.Frames(1, seconds);
        mixer.Step(seconds);
    }
    // Gives up after 2000 steps of 0.02 seconds, which is 40 seconds of game time, instead of
    // hanging. The assertion leaves only this helper; the test that called it goes on.
    void StepUntil(const std::function<bool()>& isSo) {
        for (int i = 0; i < 2000 && !isSo(); ++i) Step(0.02f);
        ASSERT_TRUE(isSo());
    }
    // Lets a tenth of a second pass before it listens, so asking also moves a playing video on.
    bool IsMusicHeard() {
        for (int i = 0; i < 5; ++i) Step(0.02f);  // changes are soft
        return std::ranges::any_of(mixer.LastSamples(), [](int16_t sample) { return sample > 500; });
    }
    // The channel is dereferenced unchecked, so the name must be free. A bad address is no
    // obstacle here: its error comes in a later step.
    VideoChannel& Create(const std::string& name, const std::string& url) {
        SceneObject& screen = core.scene.Create(name);
        videos->CreateVideoChannel({.ChannelUniqueId = name,
                                    .Url = url,
                                    .Root = screen,
                                    .Image = screen.Add<Image>(),
                                    .Height = 9,
                                    .Width = 16});
        return *videos->GetChannel(name);
    }

    ScreenServices core{{{"Cinema", R"({"DefaultVideoPlayerPrefab":{"Image":"picture"},
                                        "children":[{"name":"picture","Image":{}}]})"}},
                        {AddVideoComponents}};
    Mixer mixer{Mixer::Output::Memory};
    VideoPlayService* videos = nullptr;
    BeginVideoPlayDataComponent& begin = core.scene.Create("begin").Add<BeginVideoPlayDataComponent>();
    std::string events;
    Subscription failed, looped;
};

TEST_F(VideoPlayServiceTest, AddressesAndQualityComeFromTheViewOrTheConfiguration) {
    // An extension that is empty or only blank falls back to the configured ogv, while webm
    // replaces it.
    for (const auto& [extension, url] :
         {std::pair("", "https://videos.test/intro.ogv"), std::pair(" \t", "https://videos.test/intro.ogv"),
          std::pair("webm", "https://videos.test/intro.webm")}) {
        begin.CustomFileExt = extension;
        EXPECT_EQ(videos->BuildBeginVideoPlayData(begin).Url, url);
    }
    // The custom width of 64 counts only once IsConfigured is set. Until then the answer is 1280,
    // the default of QualityData, as the test configuration names no quality.
    begin.CustomQualityData.Width = 64;
    EXPECT_EQ(videos->BuildBeginVideoPlayData(begin).Width, 1280);
    begin.CustomQualityData.IsConfigured = true;
    EXPECT_EQ(videos->BuildBeginVideoPlayData(begin).Width, 64);
}

TEST_F(VideoPlayServiceTest, TheDefaultPlayerComesAndGoesWithItsChannel) {
    std::string ends, log;
    const Subscription logged = Debugger::OnErrorReceived.Add(
        [&](std::string_view message, std::string_view, std::string_view) { log += message; });
    const auto note = [&](const Result& result) { ends += result.Success() ? "ok " : "no "; };
    videos->CreateVideoChannel(videos->BuildBeginVideoPlayData(begin), note);
    // Both requests carry the same default name, so the second is refused and the view built for
    // the first stays in the scene.
    videos->CreateVideoChannel(videos->BuildBeginVideoPlayData(begin), note);
    EXPECT_EQ(events, "none: can't create new channel default-prefab-channel-id - it already exists\n");
    EXPECT_EQ(log,
              "VideoChannel error: can't create new channel default-prefab-channel-id - it already exists");
    EXPECT_TRUE(core.scene.Find("Cinema"));

    Create("other", "https://videos.test/other.ogv");
    events.clear();
    // This channel brought its own image and has no follow-up, so closing it must not touch the
    // default view.
    videos->DisposeVideoChannel({"other", {}}, note);
    videos->DisposeVideoChannel({"other", {}}, note);
    EXPECT_EQ(events, "none: can't dispose channel other - it doesn't exist\n");
    EXPECT_TRUE(core.scene.Find("Cinema"));

    const auto& end = begin.Object().Add<EndVideoPlayDataComponent>();
    videos->DisposeVideoChannel(videos->BuildEndVideoPlayData(end), note);
    // In order: default created, default refused, other closed, other no longer there, default
    // closed.
    EXPECT_EQ(ends, "ok no ok no ok ");
    // Gives the destruction of the view a frame to take effect.
    core.Frames(1);
    EXPECT_FALSE(core.scene.Find("Cinema"));
    EXPECT_FALSE(videos->GetChannel("default-prefab-channel-id"));
}

TEST_F(VideoPlayServiceTest, TheMusicIsSilentWhileAVideoPlays) {
    const SmallServer server(
        [video = Video()](const std::string& request) { return FileAnswer(request, video); });
    const AudioClip music(
        "music", RenderScore(R"({"loop":true,"tracks":[{"instrument":"flute","notes":"A4:1"}]})", nullptr));
    core.services.Resolve<SoundService>()->PlayMusic(&music);
    EXPECT_TRUE(IsMusicHeard());

    VideoChannel& channel = Create("intro", server.url + "/intro.ogv");
    EXPECT_FALSE(IsMusicHeard());
    const auto* image = core.scene.Find("intro")->Get<Image>();
    // Waits for the first picture, so that the pause meets a video that is really being shown.
    StepUntil([&] { return image->GetSprite() != nullptr; });
    channel.Pause();
    EXPECT_TRUE(IsMusicHeard());
    channel.Resume();
    EXPECT_FALSE(IsMusicHeard());
    core.hub.PauseChanged(true);
    // Fifty steps of 0.1 seconds are five seconds, more than the two that the video lasts. Were it
    // still running, its end would show up in events.
    for (int i = 0; i < 50; ++i) Step(0.1f);
    EXPECT_EQ(events, "") << "nobody sees the game now";
    core.hub.PauseChanged(false);
    channel.Stop();
    // A second Stop in a row must change nothing.
    channel.Stop();
    EXPECT_TRUE(IsMusicHeard());

    // Sets the stopped video going again without a Resume, so that its end can be reached.
    channel.Rewind(0.9f);
    StepUntil([&] { return !events.empty(); });
    EXPECT_EQ(events, "intro is over\n");
    channel.Stop();
    EXPECT_FALSE(IsMusicHeard()) << "a video that is over still has the stage";
    // Only disposal gives the stage back after the end, and it also takes the last picture off the
    // image.
    videos->DisposeVideoChannel({"intro", {}});
    EXPECT_TRUE(IsMusicHeard());
    EXPECT_FALSE(image->GetSprite());
}

TEST_F(VideoPlayServiceTest, AListenerMayCloseWhatTheNextOneStillHearsOf) {
    const LogRecorder log;
    // An address without https is enough to raise the error; no server is needed.
    VideoChannel& channel = Create("intro", "http://videos.test/intro.ogv");
    // Turns empty when the channel is gone, which is what the wait below looks for.
    const Ref<VideoChannel> kept = &channel;
    const auto close = [&](VideoChannel* broken, const std::string&) {
        videos->DisposeVideoChannel({broken->ChannelUniqueId, {}});
    };
    // Assigns instead of appending, so the line that the fixture's own listener wrote is replaced
    // and only the name is left to compare.
    const auto note = [&](VideoChannel* broken, const std::string&) { events = broken->ChannelUniqueId; };
    // The first listener disposes the channel in the middle of the event; the second must still be
    // able to read its name.
    const Subscription first = videos->OnError.Add(close), second = videos->OnError.Add(note);
    StepUntil([&] { return !kept; });
    EXPECT_EQ(events, "intro");
    EXPECT_FALSE(videos->GetChannel("intro"));
}

TEST_F(VideoPlayServiceTest, WhatCanNotBePlayedSaysWhy) {
    const SmallServer server([](const std::string& request) {
        return request.starts_with("GET /missing") ? "404 Not Found\r\nContent-Length: 0\r\n\r\n"
                                                   : "200 OK\r\nContent-Length: 5\r\n\r\nhello";
    });
    const LogRecorder log;
    const AudioClip music(
        "music", RenderScore(R"({"loop":true,"tracks":[{"instrument":"flute","notes":"A4:1"}]})", nullptr));
    core.services.Resolve<SoundService>()->PlayMusic(&music);
    // Two addresses are refused for their scheme, one gets an error from the server, and one
    // delivers five bytes that are no video.
    for (const auto& [url, report] :
         {std::pair<std::string, std::string>("http://videos.test/intro.ogv", "by https only"),
          {"file:///etc/passwd", "by https only"},
          {server.url + "/missing.ogv", "404"},
          {server.url + "/hello.ogv", "Invalid data"}}) {
        events.clear();
        Create("intro", url);
        StepUntil([&] { return !events.empty(); });
        EXPECT_NE(events.find(report), std::string::npos) << events;
        // A video that failed must not keep the music silent.
        EXPECT_TRUE(IsMusicHeard());
        // Frees the channel's name and removes its screen, as the next round uses "intro" for both
        // again.
        videos->DisposeVideoChannel({"intro", {}});
        core.scene.Find("intro")->Destroy();
    }
}

}  // namespace
}  // namespace vantrel
