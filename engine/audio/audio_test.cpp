#include <gtest/gtest.h>

#include <algorithm>

#include "engine/audio/audio_clip.h"
#include "engine/audio/mixer.h"
#include "engine/audio/score.h"
#include "test_support/log_recorder.h"

namespace vantrel {
namespace {

AudioClip Sound(const std::string& notes, const std::string& more = "") {
    std::string error;
    std::string encoded =
        RenderScore(R"({"tracks":[{"instrument":"flute","notes":")" + notes + "\"}]" + more + "}", &error);
    EXPECT_EQ(error, "");
    return AudioClip("sound", std::move(encoded));
}

TEST(ScoreTest, BrokenScoresNameTheirFault) {
    const struct {
        const char *json, *fault;
    } cases[] = {{R"({"tracks":[{"instrument":"tuba","notes":"C4"}]})", "tuba"},
                 {R"({"tracks":[{"instrument":"koto","notes":"C4:1 H4"}]})", "H4"},
                 {R"({"tracks":[{"instrument":"koto","notes":"(C4:1"}]})", ")x"},
                 {R"({"tracks":[]})", "silent"},
                 {R"({"tempo":0,"tracks":[]})", "tempo"},
                 {"{", "broken"}};
    for (const auto& [json, fault] : cases) {
        std::string error;
        EXPECT_EQ(RenderScore(json, &error), "");
        EXPECT_NE(error.find(fault), std::string::npos) << error;
    }
}

TEST(ScoreTest, LoopsAreAsLongAsTheirBeats) {
    EXPECT_NEAR(Sound("(A4:0.25)x4", R"(,"loop":true,"tempo":120)").Length(), 0.5f, 0.001f);
    EXPECT_GT(Sound("A4:1").Length(), 1.0f);
}

TEST(MixerTest, ClipsEndInGameTimeAndSaySoOnce) {
    Mixer mixer(Mixer::Output::Memory);
    const AudioClip clip = Sound("A4:0.5", R"(,"loop":true)");
    const auto source = mixer.CreateSource();
    int ends = 0;
    source->Play(&clip, [&] { ++ends; });
    int loudest = 0;
    for (int i = 0; i < 9; ++i) {
        mixer.Step(0.05f);
        for (const int16_t sample : mixer.LastSamples()) loudest = std::max<int>(loudest, sample);
    }
    EXPECT_GT(loudest, 5000);
    EXPECT_EQ(ends, 0);
    mixer.Step(0.06f);
    mixer.Step(0.05f);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(source->IsPlaying());

    source->Play(nullptr, [&] { ++ends; });
    source->Play(&clip, [&] { ++ends; });
    EXPECT_EQ(ends, 1);
    mixer.Step(0.05f);
    EXPECT_EQ(ends, 2);
    source->Stop();
    mixer.Step(0.05f);
    EXPECT_EQ(ends, 3);
}

TEST(MixerTest, ABrokenClipIsSilentAndEnds) {
    const LogRecorder log;
    const AudioClip clip("noise", "no music at all");
    EXPECT_EQ(log.Count(LogType::Error, "noise"), 1);
    Mixer mixer(Mixer::Output::Memory);
    const auto source = mixer.CreateSource();
    bool hasEnded = false;
    source->Play(&clip, [&] { hasEnded = true; });
    mixer.Step(0.01f);
    EXPECT_TRUE(hasEnded);
}

TEST(MixerTest, LongMusicStreamsWithoutAGap) {
    Mixer mixer(Mixer::Output::Memory);
    const AudioClip music = Sound("A3:9", R"(,"loop":true,"stereo":true)");
    const auto source = mixer.CreateSource();
    source->SetLoop(true);
    source->Play(&music);
    for (int i = 0; i < 600; ++i) {
        mixer.Step(1 / 30.0f);
        if (i < 8 || i % 270 < 12 || i % 270 > 260) continue;  // it begins and ends softly
        EXPECT_GT(*std::max_element(mixer.LastSamples().begin(), mixer.LastSamples().end()), 1000) << i;
    }
}

}  // namespace
}  // namespace vantrel
