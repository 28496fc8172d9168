extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <mutex>

#include "engine/audio/mixer.h"
#include "engine/audio/score.h"
#include "engine/base/clock.h"
#include "engine/scene/scene.h"
#include "engine/ui/image.h"
#include "engine/video/video_player.h"
#include "engine/video/video_writer.h"
#include "test_support/small_server.h"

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

const std::string& Video() {
    static const std::string video = Encode(Sound());
    return video;
}

/// The same pictures in a format that we only read.
std::string Encode(const char* format, AVCodecID codec) {
    AVFormatContext* file = nullptr;
    avformat_alloc_output_context2(&file, nullptr, format, nullptr);
    AVCodecContext* encoder = avcodec_alloc_context3(avcodec_find_encoder(codec));
    encoder->width = Size.x;
    encoder->height = Size.y;
    encoder->pix_fmt = AV_PIX_FMT_YUV420P;
    encoder->time_base = {1, FramesPerSecond};
    encoder->bit_rate = 2'000'000;
    encoder->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
    avcodec_open2(encoder, nullptr, nullptr);
    AVStream* stream = avformat_new_stream(file, nullptr);
    stream->time_base = encoder->time_base;
    stream->avg_frame_rate = {FramesPerSecond, 1};
    avcodec_parameters_from_context(stream->codecpar, encoder);
    avio_open_dyn_buf(&file->pb);
    EXPECT_GE(avformat_write_header(file, nullptr), 0);
    AVFrame* frame = av_frame_alloc();
    frame->format = encoder->pix_fmt;
    frame->width = Size.x;
    frame->height = Size.y;
    av_frame_get_buffer(frame, 0);
    AVPacket* packet = av_packet_alloc();
    for (int i = 0; i <= Frames; ++i) {
        av_frame_make_writable(frame);
        for (int plane = 0; plane < 3; ++plane) {
            const int rows = plane == 0 ? Size.y : Size.y / 2, grey = 16 + ((20 + i * 5) * 219 + 127) / 255;
            std::memset(frame->data[plane], plane == 0 ? grey : 128,
                        static_cast<size_t>(frame->linesize[plane] * rows));
        }
        frame->pts = i;
        avcodec_send_frame(encoder, i < Frames ? frame : nullptr);
        while (avcodec_receive_packet(encoder, packet) >= 0) {
            packet->duration = 1;
            av_packet_rescale_ts(packet, encoder->time_base, stream->time_base);
            av_write_frame(file, packet);
            av_packet_unref(packet);
        }
    }
    av_write_trailer(file);
    uint8_t* bytes = nullptr;
    const int size = avio_close_dyn_buf(file->pb, &bytes);
    std::string written(reinterpret_cast<char*>(bytes), static_cast<size_t>(size));
    av_free(bytes);
    av_packet_free(&packet);
    av_frame_free(&frame);
    avcodec_free_context(&encoder);
    avformat_free_context(file);
    return written;
}

/// Hands out any file by its number.
class Storage {
public:
    std::string Put(std::string file) {
        const std::lock_guard guard(_lock);
        _files.push_back(std::move(file));
        return _server.url + "/" + std::to_string(_files.size() - 1);
    }

private:
    std::mutex _lock;
    std::vector<std::string> _files;
    const SmallServer _server{[this](const std::string& request) {
        const std::lock_guard guard(_lock);
        const std::string& file = _files.at(std::stoul(request.substr(request.find('/') + 1)));
        return FileAnswer(request, file);
    }};
};

/// Which picture this is.
int FrameIn(const std::string& pixels, int bytesPerPixel) {
    const auto pixel =
        reinterpret_cast<const uint8_t*>(pixels.data()) +
        static_cast<size_t>(Size.x * Size.y / 2 + Size.x / 2) * static_cast<size_t>(bytesPerPixel);
    return (pixel[0] - 20 + 2) / 5;
}

TEST(VideoReaderTest, GivesAnyPicture) {
    Storage storage;
    const std::atomic<bool> isCancelled = false;
    for (const std::string& file :
         {Video(), Encode("mp4", AV_CODEC_ID_MPEG4), Encode("webm", AV_CODEC_ID_VP8)}) {
        VideoReader reader(storage.Put(file), isCancelled);
        ASSERT_EQ(reader.Fault(), "");
        EXPECT_EQ(reader.Facts().size, Size);
        EXPECT_NEAR(reader.Facts().Length(), 2, 0.01f);
        EXPECT_EQ(reader.Sound() != nullptr, file == Video());
        for (const int frame : {0, 1, 30, 7, 39, 39, 0}) {
            ASSERT_TRUE(reader.GoTo(frame));
            EXPECT_EQ(FrameIn(reader.Pixels({0, 0}, Size, Size, PixelFormat::Rgba), 4), frame);
        }
    }
}

TEST(VideoReaderTest, ReachesThisMachineWhereAProxyIsSet) {
    Storage storage;
    const std::atomic<bool> isCancelled = false;
    setenv("http_proxy", "http://127.0.0.1:1", 1);  // nobody listens there
    EXPECT_EQ(VideoReader(storage.Put(Video()), isCancelled).Fault(), "");
    unsetenv("http_proxy");
}

TEST(VideoReaderTest, RefusesWhatIsNoVideoAndBearsDamage) {
    const std::string video = Encode("");
    Storage storage;
    const std::atomic<bool> isCancelled = false;
    for (const std::string& file :
         {std::string(), std::string("<html>404</html>"), Sound(), video.substr(0, 60)}) {
        EXPECT_FALSE(VideoReader(storage.Put(file), isCancelled).IsOpen());
    }
    for (size_t at = 0; at < video.size(); at += video.size() / 60) {
        std::string damaged = video;
        damaged[at] = static_cast<char>(damaged[at] ^ 0x55);
        VideoReader reader(storage.Put(damaged), isCancelled);
        if (!reader.IsOpen()) continue;
        reader.GoTo(reader.Facts().frames - 1);
        reader.Pixels({0, 0}, reader.Facts().size, Size, PixelFormat::Rgb565);
    }
}

/// Ends before its time, as when the network fails.
std::string HalfAnAnswer(const std::string& request, const std::string& file) {
    const std::string answer = FileAnswer(request, file);
    return answer.substr(0, answer.size() - std::min(answer.size(), file.size() / 2));
}

TEST(VideoReaderTest, GivesWhatHasComeBeforeTheConnectionBreaks) {
    const std::atomic<bool> isCancelled = false;
    for (const std::string& file : {Video(), Encode("webm", AV_CODEC_ID_VP8)}) {
        const SmallServer server([&file](const std::string& request) { return HalfAnAnswer(request, file); });
        VideoReader reader(server.url, isCancelled);
        int frame = 0;
        while (frame < Frames && reader.GoTo(frame)) ++frame;
        EXPECT_NEAR(frame, Frames / 2, Frames / 4);
        EXPECT_EQ(reader.Fault(), "Input/output error");
    }
}

TEST(VideoReaderTest, SaysThatItCanNotGoBackOnceTheServerIsGone) {
    std::string file = Encode("ogg", AV_CODEC_ID_THEORA);
    file.insert(file.rfind("OggS"), 1 << 15, '\0');  // so long that the start has to be fetched once more
    const std::atomic<bool> isCancelled = false;
    std::atomic<bool> isThere = true;
    const SmallServer server([&](const std::string& request) {
        return isThere ? FileAnswer(request, file) : "404 Not Found\r\n\r\n";
    });
    VideoReader reader(server.url, isCancelled);
    ASSERT_TRUE(reader.GoTo(Frames - 1)) << reader.Fault();
    isThere = false;
    EXPECT_FALSE(reader.GoTo(0));
    EXPECT_EQ(reader.Fault(), "Server returned 404 Not Found");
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
        return std::ranges::any_of(samples, [](int16_t sample) { return sample > 500; });
    }

    Storage storage;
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
    player.Load(storage.Put(Video()));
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
    player.Load(storage.Put("<html>404</html>"));
    StepUntil([&] { return !events.empty(); });
    for (int i = 0; i < 5; ++i) Step(0.1f);
    EXPECT_EQ(events, "Invalid data found when processing input ");
    EXPECT_TRUE(player.IsPaused());
}

TEST_F(VideoPlayerTest, DoesNotEndWhereTheConnectionBreaks) {
    const SmallServer server([](const std::string& request) { return HalfAnAnswer(request, Video()); });
    player.Load(server.url);
    StepUntil([&] { return !events.empty(); });
    for (int i = 0; i < 30; ++i) Step(0.1f);
    EXPECT_EQ(events, "Input/output error ");
    EXPECT_FALSE(IsHeard());
}

}  // namespace
}  // namespace vantrel
