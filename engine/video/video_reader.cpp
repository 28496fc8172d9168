#include "engine/video/video_reader.h"

#include <dlfcn.h>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/opt.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

#include <algorithm>
#include <cmath>
#include <deque>
#include <utility>
#include <vector>

#include "engine/audio/live_sound.h"
#include "engine/net/curl_options.h"

namespace vantrel {

/// The libraries that read videos load a hundred others, which would make every start of every program take
/// twice as long. So they are only loaded with the first video, and these pointers stand for their functions.
#define FOR_ALL_FUNCTIONS(USE)          \
    USE(av_dict_free);                  \
    USE(av_dict_set);                   \
    USE(av_find_best_stream);           \
    USE(av_frame_alloc);                \
    USE(av_frame_apply_cropping);       \
    USE(av_frame_clone);                \
    USE(av_frame_free);                 \
    USE(av_guess_frame_rate);           \
    USE(av_log_set_level);              \
    USE(av_packet_alloc);               \
    USE(av_packet_free);                \
    USE(av_read_frame);                 \
    USE(av_seek_frame);                 \
    USE(av_strerror);                   \
    USE(avcodec_alloc_context3);        \
    USE(avcodec_flush_buffers);         \
    USE(avcodec_free_context);          \
    USE(avcodec_open2);                 \
    USE(avcodec_parameters_to_context); \
    USE(avcodec_receive_frame);         \
    USE(avcodec_send_packet);           \
    USE(avformat_alloc_context);        \
    USE(avformat_close_input);          \
    USE(avformat_find_stream_info);     \
    USE(avformat_open_input);           \
    USE(swr_alloc_set_opts2);           \
    USE(swr_convert);                   \
    USE(swr_free);                      \
    USE(swr_get_out_samples);           \
    USE(swr_init);                      \
    USE(sws_freeContext);               \
    USE(sws_getContext);                \
    USE(sws_scale);

#define STAND_IN(name) decltype(&::name) name = nullptr
FOR_ALL_FUNCTIONS(STAND_IN)
#undef STAND_IN

namespace {

bool LoadLibraries() {
    static const bool areThere = [] {
        // The first one brings those that it needs itself.
        void* const files = dlopen("libavformat.so." AV_STRINGIFY(LIBAVFORMAT_VERSION_MAJOR), RTLD_LAZY);
        void* const scaler = dlopen("libswscale.so." AV_STRINGIFY(LIBSWSCALE_VERSION_MAJOR), RTLD_LAZY);
        if (!files || !scaler) return false;
        bool areAll = true;
        const auto find = [&](auto& function, const char* name) {
            void* found = dlsym(files, name);
            if (!found) found = dlsym(scaler, name);
            function = reinterpret_cast<std::decay_t<decltype(function)>>(found);
            areAll = areAll && found;
        };
#define FIND(name) find(name, #name)
        FOR_ALL_FUNCTIONS(FIND)
#undef FIND
        return areAll;
    }();
    return areThere;
}
#undef FOR_ALL_FUNCTIONS

constexpr int MostPixels = 4096 * 2304;
constexpr double MostFramesPerSecond = 240;

std::string TextOf(int error) {
    char text[AV_ERROR_MAX_STRING_SIZE] = "";
    av_strerror(error, text, sizeof text);
    return text;
}

}  // namespace

struct VideoReader::File {
    template <auto& Free>
    struct Freed {
        template <class T>
        void operator()(T* object) const {
            Free(&object);
        }
    };
    using Packet = std::unique_ptr<AVPacket, Freed<av_packet_free>>;

    /// One stream of the file, and what decodes it.
    struct Track {
        int index = -1;
        double unit = 0;  ///< of its times, in seconds
        std::unique_ptr<AVCodecContext, Freed<avcodec_free_context>> decoder;

        bool Open(const AVFormatContext& file, AVMediaType type) {
            const AVCodec* codec = nullptr;
            index = av_find_best_stream(const_cast<AVFormatContext*>(&file), type, -1, -1, &codec, 0);
            if (index < 0) return false;
            const AVStream& stream = *file.streams[index];
            unit = av_q2d(stream.time_base);
            decoder.reset(avcodec_alloc_context3(codec));
            return avcodec_parameters_to_context(decoder.get(), stream.codecpar) >= 0 &&
                   avcodec_open2(decoder.get(), codec, nullptr) >= 0;
        }
    };

    std::unique_ptr<AVFormatContext, Freed<avformat_close_input>> format;
    double start = 0;  ///< in seconds
    Track pictures, sounds;
    std::deque<Packet> waiting;  ///< pictures that came while their sound was looked for
    bool isAtEnd = false, hasPicture = false;
    std::unique_ptr<AVFrame, Freed<av_frame_free>> frame{av_frame_alloc()}, next{av_frame_alloc()},
        heard{av_frame_alloc()};
    std::unique_ptr<SwrContext, Freed<swr_free>> resampler;
    int present = -1, coming = -1;  ///< since when `frame` is shown, and from when on `next`, if it is there

    /// When it is due, or `otherwise` when the file does not say.
    double TimeOf(const Track& track, const AVFrame& what, double otherwise) const {
        const int64_t time = what.best_effort_timestamp;
        return time == AV_NOPTS_VALUE ? otherwise : static_cast<double>(time) * track.unit - start;
    }

    /// Reads the next packet. False at the end of the file.
    bool ReadOn(LiveSound* sound) {
        Packet packet(av_packet_alloc());
        if (isAtEnd || av_read_frame(format.get(), packet.get()) < 0) {
            isAtEnd = true;
            if (sound) sound->Finish();
            return false;
        }
        if (packet->stream_index == pictures.index) {
            waiting.push_back(std::move(packet));
        } else if (sound && packet->stream_index == sounds.index) {
            Hear(*packet, *sound);
        }
        return true;
    }

    void Hear(const AVPacket& packet, LiveSound& sound) {
        if (avcodec_send_packet(sounds.decoder.get(), &packet) < 0) return;
        while (avcodec_receive_frame(sounds.decoder.get(), heard.get()) >= 0) {
            std::vector<int16_t> samples(
                static_cast<size_t>(swr_get_out_samples(resampler.get(), heard->nb_samples)) * 2);
            auto* buffer = reinterpret_cast<uint8_t*>(samples.data());
            const int count =
                swr_convert(resampler.get(), &buffer, static_cast<int>(samples.size() / 2),
                            const_cast<const uint8_t**>(heard->extended_data), heard->nb_samples);
            samples.resize(static_cast<size_t>(std::max(count, 0)) * 2);
            sound.Add(std::max(TimeOf(sounds, *heard, sound.End()), 0.0), samples);
        }
    }

    bool NextPicture(LiveSound* sound) {
        for (;;) {
            const int found = avcodec_receive_frame(pictures.decoder.get(), next.get());
            if (found >= 0) return true;
            if (found != AVERROR(EAGAIN)) return false;
            while (waiting.empty() && ReadOn(sound)) {
            }
            // Without a further one, the decoder gives what it still holds.
            avcodec_send_packet(pictures.decoder.get(), waiting.empty() ? nullptr : waiting.front().get());
            if (!waiting.empty()) waiting.pop_front();
        }
    }

    /// False where the server gives it from the start only.
    bool Seek(double seconds, LiveSound* sound) {
        // Ogg doesn't tell which picture it is that comes after a seek.
        if (std::string_view(format->iformat->name) == "ogg") seconds = 0;
        const auto time = static_cast<int64_t>((seconds + start) / pictures.unit);
        if (av_seek_frame(format.get(), pictures.index, time, AVSEEK_FLAG_BACKWARD) < 0) return false;
        avcodec_flush_buffers(pictures.decoder.get());
        if (sounds.decoder) avcodec_flush_buffers(sounds.decoder.get());
        if (sound) sound->Restart(seconds);
        waiting.clear();
        isAtEnd = false;
        present = coming = -1;
        hasPicture = false;
        return true;
    }
};

VideoReader::VideoReader(const std::string& address, const std::atomic<bool>& isCancelled)
    : _address(address), _isCancelled(isCancelled) {
    if (!LoadLibraries()) {
        _fault = "can't load libavformat or libswscale";
        return;
    }
    _file = std::make_unique<File>();
    av_log_set_level(AV_LOG_QUIET);
    _fault = Open();
}

VideoReader::~VideoReader() = default;

std::string VideoReader::Open() {
    AVFormatContext* format = avformat_alloc_context();
    format->interrupt_callback = {
        [](void* isCancelled) -> int { return *static_cast<std::atomic<bool>*>(isCancelled); },
        const_cast<std::atomic<bool>*>(&_isCancelled)};
    AVDictionary* options = nullptr;
    for (const auto& [name, value] : {std::pair("protocol_whitelist", "http,https,tls,tcp"),
                                      {"format_whitelist", "mov,matroska,ogg"},
                                      {"tls_verify", "1"},
                                      {"rw_timeout", "10000000"}}) {
        av_dict_set(&options, name, value, 0);
    }
    if (IsLoopback(_address)) av_dict_set(&options, "http_proxy", "", 0);
    const int opened = avformat_open_input(&format, _address.c_str(), nullptr, &options);
    av_dict_free(&options);
    if (opened < 0) return TextOf(opened);
    _file->format.reset(format);
    if (const int found = avformat_find_stream_info(format, nullptr); found < 0) return TextOf(found);
    if (format->start_time != AV_NOPTS_VALUE)
        _file->start = static_cast<double>(format->start_time) / AV_TIME_BASE;
    if (!_file->pictures.Open(*format, AVMEDIA_TYPE_VIDEO)) return "it is no video that can be played";

    AVStream* stream = format->streams[_file->pictures.index];
    const AVCodecParameters& about = *stream->codecpar;
    const double rate = av_q2d(av_guess_frame_rate(format, stream, nullptr));
    if (about.width < 1 || about.height < 1 || int64_t{about.width} * about.height > MostPixels || rate < 1 ||
        rate > MostFramesPerSecond)
        return "it is no video of a sensible size";
    // A length that is guessed from the size would end it in the middle.
    const bool isKnown = format->duration_estimation_method != AVFMT_DURATION_FROM_BITRATE;
    const double length = stream->duration > 0
                              ? static_cast<double>(stream->duration) * av_q2d(stream->time_base)
                              : static_cast<double>(format->duration) / AV_TIME_BASE;
    const double frames = isKnown ? length * rate : 0;
    _facts = {{about.width, about.height},
              frames >= 1 && frames <= MostFrames ? static_cast<int>(std::lround(frames)) : MostFrames,
              static_cast<float>(rate)};

    if (_file->sounds.Open(*format, AVMEDIA_TYPE_AUDIO)) {
        const auto sound = _sound ? _sound : std::make_shared<LiveSound>();
        AVCodecContext& decoder = *_file->sounds.decoder;
        AVChannelLayout stereo = AV_CHANNEL_LAYOUT_STEREO;
        SwrContext* resampler = nullptr;
        swr_alloc_set_opts2(&resampler, &stereo, AV_SAMPLE_FMT_S16, sound->SampleRate(), &decoder.ch_layout,
                            decoder.sample_fmt, decoder.sample_rate, 0, nullptr);
        _file->resampler.reset(resampler);
        if (resampler && swr_init(resampler) >= 0) _sound = sound;
    }
    return {};
}

bool VideoReader::GoTo(int frame) {
    const double rate = static_cast<double>(_facts.framesPerSecond);
    const int latest = std::max(_file->present, _file->coming);
    const bool isFar = frame < _file->present || frame > latest + static_cast<int>(5 * rate);
    if (isFar && !_file->Seek(frame / rate, _sound.get())) {
        _file = std::make_unique<File>();
        _fault = Open();
        if (!IsOpen()) return false;
        if (_sound) _sound->Restart(0);
    }
    File& file = *_file;
    // A damaged file only ends early; this is for a connection that has.
    const auto hasBroken = [this, &file] {
        if (file.format->pb->error < 0) _fault = TextOf(file.format->pb->error);
        return !IsOpen();
    };
    while (file.present < frame) {
        if (_isCancelled) return false;
        if (file.coming < 0) {
            if (!file.NextPicture(_sound.get())) {
                if (hasBroken()) return false;
                if (_facts.frames == MostFrames) _facts.frames = std::max(file.present + 1, 1);
                break;
            }
            const double time = file.TimeOf(file.pictures, *file.next, (file.present + 1) / rate);
            file.coming = std::max(static_cast<int>(std::lround(time * rate)), file.present + 1);
        }
        if (file.coming > frame && file.hasPicture) break;  // what has not changed is not sent again
        std::swap(file.frame, file.next);
        file.hasPicture = true;
        file.present = std::min(std::exchange(file.coming, -1), frame);
    }
    const double ahead = frame / rate + 1;
    while (_sound && _sound->End() < ahead && !_isCancelled && file.ReadOn(_sound.get())) {
    }
    const bool isSoundMissing = _sound && _sound->End() < frame / rate;
    return !_isCancelled && !(isSoundMissing && hasBroken());
}

std::string VideoReader::Pixels(Vec2i corner, Vec2i part, Vec2i size, PixelFormat format) {
    const bool isSmall = format == PixelFormat::Rgb565;
    const int bytes = isSmall ? 2 : 4, stride = size.x * bytes;
    const size_t count = static_cast<size_t>(stride) * static_cast<size_t>(size.y);
    std::string pixels(count, '\0');
    if (!_file->hasPicture) return pixels;
    const std::unique_ptr<AVFrame, File::Freed<av_frame_free>> seen(av_frame_clone(_file->frame.get()));
    // A stream may change its size on its way.
    const Vec2i whole{seen->width, seen->height};
    if (corner.x + part.x > whole.x || corner.y + part.y > whole.y) corner = {0, 0}, part = whole;
    seen->crop_left = static_cast<size_t>(corner.x);
    seen->crop_top = static_cast<size_t>(corner.y);
    seen->crop_right = static_cast<size_t>(whole.x - corner.x - part.x);
    seen->crop_bottom = static_cast<size_t>(whole.y - corner.y - part.y);
    av_frame_apply_cropping(seen.get(), AV_FRAME_CROP_UNALIGNED);
    SwsContext* scaler = sws_getContext(seen->width, seen->height, static_cast<AVPixelFormat>(seen->format),
                                        size.x, size.y, isSmall ? AV_PIX_FMT_RGB565 : AV_PIX_FMT_RGBA,
                                        SWS_BILINEAR | SWS_ACCURATE_RND, nullptr, nullptr, nullptr);
    if (!scaler) return pixels;
    pixels.resize(count + 64);  // it writes a little further than it should
    auto* buffer = reinterpret_cast<uint8_t*>(pixels.data());
    sws_scale(scaler, seen->data, seen->linesize, 0, seen->height, &buffer, &stride);
    sws_freeContext(scaler);
    pixels.resize(count);
    return pixels;
}

}  // namespace vantrel
