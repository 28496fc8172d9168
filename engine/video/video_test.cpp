#include <gtest/gtest.h>

#include "engine/audio/mixer.h"
#include "engine/audio/score.h"
#include "engine/base/clock.h"
#include "engine/scene/scene.h"
#include "engine/ui/image.h"
#include "engine/video/video_player.h"
#include "engine/video/video_writer.h"

namespace vantrel {
namespace {

constexpr int FramesPerSecond = 20, Frames = 40;
constexpr Vec2i Size{50, 30};

/// Each picture is a little brighter than the one before it.
std::string Encode(const std::string& sound) {
    VideoWriter writer(Size, FramesPerSecond);
    for (int frame = 0; frame < Frames; ++frame) {
        writer.Add({Size, std::vector<uint8_t>(static_cast<size_t>(Size.x * Size.y) * 4,
                                               static_cast<uint8_t>(20 + frame * 5))});
    }
    return writer.Finish(sound);
}

const std::string& Sound() {
    static const std::string sound =
        RenderScore(R"({"tracks":[{"instrument":"flute","notes":"A4:4"}]})", nullptr);
    return sound;
}

const std::string& Film() {
    static const std::string film = Encode(Sound());
    return film;
}

/// Which picture this is.
int FrameIn(const std::string& pixels, int bytesPerPixel) {
    const auto pixel =
        reinterpret_cast<const uint8_t*>(pixels.data()) +
        static_cast<size_t>(Size.x * Size.y / 2 + Size.x / 2) * static_cast<size_t>(bytesPerPixel);
    return (pixel[0] - 20 + 2) / 5;
}

TEST(VideoReaderTest, GivesAnyPicture) {
    VideoReader reader(Film());
    ASSERT_TRUE(reader.IsOpen());
    EXPECT_EQ(reader.Facts().size, Size);
    EXPECT_EQ(reader.Facts().Length(), 2);
    EXPECT_TRUE(reader.Facts().hasSound);
    const std::atomic<bool> isUnwanted = false;
    for (const int frame : {0, 1, 30, 7, 39, 39, 0}) {
        ASSERT_TRUE(reader.GoTo(frame, isUnwanted));
        EXPECT_EQ(FrameIn(reader.Pixels({0, 0}, Size, Size, PixelFormat::Rgba), 4), frame);
    }
}

TEST(VideoReaderTest, RefusesWhatIsNoVideoAndBearsDamage) {
    const std::string film = Encode("");
    for (const std::string& file :
         {std::string(), std::string("<html>404</html>"), Sound(), film + film, film.substr(0, 60)}) {
        EXPECT_FALSE(VideoReader(file).IsOpen());
    }
    const std::atomic<bool> isUnwanted = false;
    for (size_t at = 0; at < film.size(); at += film.size() / 60) {
        std::string damaged = film;
        damaged[at] = static_cast<char>(damaged[at] ^ 0x55);
        VideoReader reader(damaged);
        if (!reader.IsOpen()) continue;
        reader.GoTo(reader.Facts().frames - 1, isUnwanted);
        reader.Pixels({0, 0}, reader.Facts().size, Size, PixelFormat::Rgb565);
    }
}

class VideoPlayerTest : public testing::Test {
protected:
    VideoPlayerTest() {
        image.SetSprite(&own);
        player.ShowOn(image, {.size = Size, .format = PixelFormat::Rgba});
        player.SetSound(mixer.CreateSource());
        completed = player.OnSeekCompleted.Add([this] { events += "seek "; });
        looped = player.OnLoopPointReached.Add([this] { events += "loop "; });
        failed = player.OnError.Add([this](const std::string& report) { events += report + " "; });
    }

    void Step(float seconds) {
        clock.Step(seconds);
        scene.StartNew();
        scene.Update();
        scene.EndFrame();
        mixer.Step(seconds);
    }
    int Shown() {
        const Sprite* sprite = image.GetSprite();
        return sprite == &own ? -1 : FrameIn(sprite->texture->load(), 4);
    }
    void StepUntil(const std::function<bool()>& isSo) {
        for (int i = 0; i < 1000 && !isSo(); ++i) Step(0.01f);
        ASSERT_TRUE(isSo());
    }
    bool IsHeard() {
        const auto& samples = mixer.LastSamples();
        return std::any_of(samples.begin(), samples.end(), [](int16_t sample) { return sample > 500; });
    }

    Clock clock;
    Mixer mixer{Mixer::Output::Memory};
    Scene scene{Engine{.clock = &clock}};
    const Sprite own;
    Image& image = scene.Create("screen").Add<Image>();
    VideoPlayer& player = image.Object().Add<VideoPlayer>();
    std::string events;
    Subscription completed, looped, failed;
};

TEST_F(VideoPlayerTest, PlaysPausesRewindsAndEnds) {
    player.Load(Film());
    EXPECT_EQ(Shown(), -1);
    StepUntil([&] { return player.Time() > 0.4f; });
    EXPECT_NEAR(Shown(), 8, 1);
    EXPECT_TRUE(IsHeard());

    player.Pause();
    for (int i = 0; i < 30; ++i) Step(0.1f);
    EXPECT_NEAR(Shown(), 8, 1);
    EXPECT_FALSE(IsHeard());
    player.SetTime(1.5f);
    StepUntil([&] { return events == "seek "; });
    EXPECT_EQ(Shown(), 30);
    EXPECT_EQ(player.Time(), 1.5f);

    player.Play();
    StepUntil([&] { return events == "seek loop "; });
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_GT(Shown(), 35) << "the last picture stays";
    player.Play();
    StepUntil([&] { return player.Time() > 0; });
    EXPECT_LT(Shown(), 3);

    player.Close();
    EXPECT_FALSE(image.GetSprite());
}

TEST_F(VideoPlayerTest, SaysOnceThatItCanNotPlay) {
    player.Load("<html>404</html>");
    StepUntil([&] { return !events.empty(); });
    for (int i = 0; i < 5; ++i) Step(0.1f);
    EXPECT_EQ(events, "it is no video that can be played ");
    EXPECT_TRUE(player.IsPaused());
}

}  // namespace
}  // namespace vantrel
