#define AL_ALEXT_PROTOTYPES
#include <alc.h>
#include <alext.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <functional>
#include <thread>

#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_output.h"
#include "engine/audio/instruments.h"
#include "engine/audio/mixer.h"
#include "engine/audio/score.h"
#include "engine/audio/vorbis_reader.h"
#include "engine/storage/files.h"
#include "test_support/log_recorder.h"
#include "test_support/temp_folder.h"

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
                 {R"({"tracks":[{"instrument":"koto","notes":"C4:1 H4"}]})", "\"H4\", line 1"},
                 {R"({"tracks":[{"instrument":"koto","notes":"(C4:1"}]})", ")x"},
                 {R"({"tracks":[{"instrument":"koto","notes":"C4 chorus"}]})", "chorus"},
                 {R"({"tracks":[{"instrument":"koto","notes":"3:1"}]})", "scale"},
                 {R"({"phrases":{"a":"a a"},"tracks":[{"instrument":"koto","notes":"a"}]})", "too deep"},
                 {R"({"tracks":[{"instrument":"koto","notes":"C4:9999"}]})", "too long"},
                 {R"({"tracks":[]})", "silent"},
                 {R"({"tempo":0,"tracks":[]})", "tempo"},
                 {"{", "broken"}};
    for (const auto& [json, fault] : cases) {
        std::string error;
        EXPECT_EQ(RenderScore(json, &error), "");
        EXPECT_NE(error.find(fault), std::string::npos) << error;
    }
}

TEST(ScoreTest, OneSoundCanBeWrittenInSeveralWays) {
    const std::string scale = R"(,"scale":"D4 E4 F#4")", phrases = R"(,"phrases":{"step":"1 2"})";
    EXPECT_EQ(Sound("(1:0.2 2)x2 4+3", scale).Encoded(), Sound("D4:0.2 E4 | D4 E4 | D5+F#4").Encoded());
    EXPECT_EQ(Sound("-:0.2 step (step)x2", scale + phrases).Encoded(), Sound("-:0.2 (D4 E4)x3").Encoded());
    EXPECT_NE(Sound("D4>D5").Encoded(), Sound("D4").Encoded());
}

TEST(ScoreTest, LoopsAreAsLongAsTheirBeats) {
    EXPECT_NEAR(Sound("(A4:0.25)x4", R"(,"loop":true,"tempo":120)").Length(), 0.5f, 0.001f);
    EXPECT_GT(Sound("A4:1").Length(), 1.0f);
}

TEST(InstrumentsTest, AStringBeginsWithoutACrackle) {
    for (const char* instrument : {"koto", "harp"}) {
        constexpr size_t round = 225;  // samples of one wave
        const std::vector<float> note = PlayNote(instrument, 196, 196, 1);
        const auto sharpestBend = [&note](size_t from, size_t to) {
            float sharpest = 0;
            for (size_t i = from; i < to; ++i)
                sharpest = std::max(sharpest, std::abs(note[i + 1] - 2 * note[i] + note[i - 1]));
            return sharpest;
        };
        EXPECT_LT(sharpestBend(round - 2, 4 * round), sharpestBend(90, round - 3)) << instrument;
    }
}

TEST(VorbisReaderTest, RefusesSoundsWithoutAnythingToHear) {
    const std::string sound(Sound("A4:0.5").Encoded());
    EXPECT_TRUE(VorbisReader(sound).IsOpen());
    size_t page = 0;  // the first two only say what comes
    for (int i = 0; i < 2; ++i) page = sound.find("OggS", page + 1);
    EXPECT_FALSE(VorbisReader(std::string_view(sound).substr(0, page)).IsOpen());
}

TEST(MixerTest, FreeingMemoryCanNotBeHeard) {
    Mixer mixer(Mixer::Output::Memory);
    const AudioClip clip = Sound("A4:0.5", R"(,"loop":true)");
    const auto source = mixer.CreateSource();
    for (int i = 0; i < 2; ++i) {
        source->Play(&clip);
        mixer.Step(0.05f);
        mixer.ForgetUnused();
        mixer.Step(0.1f);
        EXPECT_GT(*std::ranges::max_element(mixer.LastSamples()), 5000);
        source->Stop();
        mixer.ForgetUnused();
    }
}

/// With every output, even if nothing can be heard.
class MixerOutputTest : public testing::TestWithParam<Mixer::Output> {};
INSTANTIATE_TEST_SUITE_P(, MixerOutputTest, testing::Values(Mixer::Output::Memory, Mixer::Output::Nowhere));

TEST_P(MixerOutputTest, ClipsEndInGameTimeAndSaySoOnce) {
    Mixer mixer(GetParam());
    const AudioClip clip = Sound("A4:0.5", R"(,"loop":true)");
    const auto source = mixer.CreateSource();
    int ends = 0;
    source->Play(&clip, [&] { ++ends; });
    int loudest = 0;
    for (int i = 0; i < 9; ++i) {
        mixer.Step(0.05f);
        for (const int16_t sample : mixer.LastSamples()) loudest = std::max<int>(loudest, sample);
    }
    EXPECT_EQ(loudest > 5000, GetParam() == Mixer::Output::Memory);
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

TEST(MixerTest, WhatEndsDuringAPauseIsNotHeardAfterwards) {
    Mixer mixer(Mixer::Output::Memory);
    const AudioClip brief = Sound("A4:0.2", R"(,"loop":true)"), lasting = Sound("A4:2");
    const auto source = mixer.CreateSource();
    for (const auto& [clip, isHeard] : {std::pair(&brief, false), std::pair(&lasting, true)}) {
        mixer.SetPaused(true);
        source->Play(clip);
        for (int i = 0; i < 5; ++i) mixer.Step(0.1f);
        mixer.SetPaused(false);
        mixer.Step(0.1f);
        EXPECT_EQ(*std::ranges::max_element(mixer.LastSamples()) > 1000, isHeard);
    }
}

/// Lets the sound library write into a file what it would play.
class AudioOutputTest : public testing::Test {
protected:
    AudioOutputTest() {
        setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
        SetDriver("disk");
    }
    ~AudioOutputTest() override {
        unsetenv("SDL_AUDIODRIVER");
        unsetenv("SDL_DISKAUDIOFILE");
    }
    static void SetDriver(const char* name) { setenv("SDL_AUDIODRIVER", name, 1); }
    std::vector<int16_t> Heard() const {
        const std::string bytes = ReadFile(file).value_or("");
        std::vector<int16_t> samples(bytes.size() / 2);
        if (!samples.empty()) std::memcpy(samples.data(), bytes.data(), samples.size() * 2);
        return samples;
    }
    /// Gives it five seconds.
    bool Await(const std::function<bool()>& isDone) {
        for (int i = 0; i < 500 && !isDone(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
        return isDone();
    }

    const TempFolder folder;
    const std::filesystem::path file = folder.path / "heard";
    const LogRecorder log;
};

TEST_F(AudioOutputTest, MusicIsHeardAsSoonAsThereIsOne) {
    SetDriver("none");
    Mixer mixer(Mixer::Output::Device);
    const AudioClip music = Sound("A3:9", R"(,"loop":true,"stereo":true)");
    const auto source = mixer.CreateSource();
    source->Play(&music);
    mixer.Step(2);
    EXPECT_FALSE(std::filesystem::exists(file));
    SetDriver("disk");
    EXPECT_TRUE(Await([&] {
        mixer.Step(0.01f);
        return std::ranges::any_of(Heard(), [](int16_t sample) { return sample > 1000; });
    }));
}

TEST_F(AudioOutputTest, APauseBeginsAndEndsSoftly) {
    static constexpr int16_t loud = 9000;
    AudioOutput output(44100, [](std::span<int16_t> samples) { std::ranges::fill(samples, loud); });
    const auto hears = [&](int16_t sample) {
        return Await([&] {
            const std::vector<int16_t> heard = Heard();
            return !heard.empty() && heard.back() == sample;
        });
    };
    EXPECT_TRUE(hears(loud));
    output.SetPaused(true);
    EXPECT_TRUE(hears(0));
    output.SetPaused(false);
    EXPECT_TRUE(hears(loud));
    int last = 0;
    for (const int16_t sample : Heard()) EXPECT_LT(std::abs(std::exchange(last, sample) - sample), 50);
}

/// Takes calls and never answers.
class SilentServer {
public:
    SilentServer() {
        sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
        _folder.path.string().append("/sound").copy(address.sun_path, sizeof address.sun_path - 1);
        setenv("PULSE_SERVER", (std::string("unix:") + address.sun_path).c_str(), 1);
        setenv("SDL_AUDIODRIVER", "pulseaudio", 1);
        EXPECT_EQ(bind(_socket, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
        EXPECT_EQ(listen(_socket, 9), 0);
    }
    ~SilentServer() {
        close(_socket);  // only that ends the call
        unsetenv("PULSE_SERVER");
        unsetenv("SDL_AUDIODRIVER");
    }

private:
    const TempFolder _folder;
    const int _socket = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
};

TEST(MixerTest, NobodyWaitsForASilentSoundServer) {
    const SilentServer server;
    const AudioClip clip = Sound("A4:0.5");
    const auto start = std::chrono::steady_clock::now();
    {
        Mixer mixer(Mixer::Output::Device);
        const auto source = mixer.CreateSource();
        bool hasEnded = false;
        source->Play(&clip, [&] { hasEnded = true; });
        for (int i = 0; i < 20; ++i) mixer.Step(0.1f);
        EXPECT_TRUE(hasEnded);
    }
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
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

TEST(MixerTest, ASourceThatIsGoneCallsNobody) {
    Mixer mixer(Mixer::Output::Memory);
    const AudioClip clip = Sound("A4:0.1");
    auto source = mixer.CreateSource();
    source->Play(&clip, [] { ADD_FAILURE(); });
    source->Stop();
    source = nullptr;
    mixer.Step(1);
}

TEST(MixerTest, OfTooManySoundsTheLeastImportantAreSilent) {
    Mixer mixer(Mixer::Output::Memory);
    const AudioClip clip = Sound("A4:1");
    int ends = 0;
    std::vector<std::shared_ptr<AudioSource>> sources;
    const auto play = [&](int priority, float volume) {
        sources.push_back(mixer.CreateSource());
        sources.back()->SetPriority(priority);
        sources.back()->SetVolume(volume);
        sources.back()->Play(&clip, [&] { ++ends; });
    };
    const auto isHeard = [&] {
        mixer.Step(0.1f);
        mixer.Step(0.1f);
        return *std::ranges::max_element(mixer.LastSamples()) > 1000;
    };
    for (int i = 0; i < 400; ++i) play(100, 0);
    play(200, 1);
    EXPECT_FALSE(isHeard());
    play(50, 1);
    EXPECT_TRUE(isHeard());
    mixer.Step(clip.Length());
    EXPECT_EQ(ends, 402);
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
        EXPECT_GT(*std::ranges::max_element(mixer.LastSamples()), 1000) << i;
    }

    // A covered window gets one frame a second, which moves the game by a third of one.
    ALCdevice* device = alcGetContextsDevice(alcGetCurrentContext());
    std::vector<int16_t> tenth(2 * 4410);
    for (int frame = 0; frame < 6; ++frame) {
        mixer.Step(1 / 3.0f);
        for (int i = 0; i < 7; ++i) {
            alcRenderSamplesSOFT(device, tenth.data(), 4410);
            EXPECT_GT(*std::ranges::max_element(tenth), 1000) << frame << ", " << i;
        }
    }
}

}  // namespace
}  // namespace vantrel
