#include "engine/video/video_writer.h"

#include <theora/theoraenc.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <stdexcept>

namespace vantrel {

namespace {

constexpr double Marks = -2, Headers = -1;  ///< the times of what comes before everything else
constexpr int VideoSerial = 2;              ///< sounds have 1

std::string BytesOf(const ogg_page& page) {
    std::string bytes(reinterpret_cast<const char*>(page.header), static_cast<size_t>(page.header_len));
    return bytes.append(reinterpret_cast<const char*>(page.body), static_cast<size_t>(page.body_len));
}

}  // namespace

struct VideoWriter::Encoder {
    Encoder(Vec2i size, int framesPerSecond) {
        th_info_init(&info);
        const auto whole = [](int length) { return static_cast<uint32_t>((length + 15) & ~15); };
        info.frame_width = whole(size.x);
        info.frame_height = whole(size.y);
        info.pic_width = static_cast<uint32_t>(size.x);
        info.pic_height = static_cast<uint32_t>(size.y);
        info.fps_numerator = static_cast<uint32_t>(framesPerSecond);
        info.fps_denominator = 1;
        info.pixel_fmt = TH_PF_420;
        info.quality = 48;  // of 63
        info.keyframe_granule_shift = 6;
        context = th_encode_alloc(&info);
        if (!context) throw std::runtime_error("there can't be a video of this size");
        int speed = 0;  // the highest makes the file a little larger, in half the time
        th_encode_ctl(context, TH_ENCCTL_GET_SPLEVEL_MAX, &speed, sizeof speed);
        th_encode_ctl(context, TH_ENCCTL_SET_SPLEVEL, &speed, sizeof speed);
        ogg_stream_init(&stream, VideoSerial);
        for (size_t i = 0; i < planes.size(); ++i) {
            const int half = i > 0;
            const int width = static_cast<int>(info.frame_width) >> half,
                      height = static_cast<int>(info.frame_height) >> half;
            bytes[i].resize(static_cast<size_t>(width) * static_cast<size_t>(height));
            planes[i] = {width, height, width, bytes[i].data()};
        }
    }
    ~Encoder() {
        ogg_stream_clear(&stream);
        th_encode_free(context);
        th_info_clear(&info);
    }

    /// The frame is a little larger than the picture, whose edge goes on there.
    void Take(const Picture& picture) {
        const auto at = [&](int x, int y) {
            x = std::min(x, picture.size.x - 1);
            y = std::min(y, picture.size.y - 1);
            return &picture.pixels[(static_cast<size_t>(y) * static_cast<size_t>(picture.size.x) +
                                    static_cast<size_t>(x)) *
                                   4];
        };
        const auto fill = [&](size_t plane, int step, int red, int green, int blue, int least) {
            uint8_t* target = bytes[plane].data();
            for (int y = 0; y < planes[plane].height; ++y) {
                for (int x = 0; x < planes[plane].width; ++x) {
                    int sum = 0;
                    for (int i = 0; i < step * step; ++i) {
                        const uint8_t* pixel = at(x * step + i % step, y * step + i / step);
                        sum += red * pixel[0] + green * pixel[1] + blue * pixel[2];
                    }
                    *target++ = static_cast<uint8_t>((sum / (step * step) + 128 + least * 256) >> 8);
                }
            }
        };
        fill(0, 1, 66, 129, 25, 16);
        fill(1, 2, -38, -74, 112, 128);
        fill(2, 2, 112, -94, -18, 128);
        th_encode_ycbcr_in(context, planes.data());
    }

    th_info info{};
    th_enc_ctx* context = nullptr;
    ogg_stream_state stream{};
    std::array<std::vector<uint8_t>, 3> bytes;
    std::array<th_img_plane, 3> planes{};
};

VideoWriter::VideoWriter(Vec2i size, int framesPerSecond)
    : _size(size), _encoder(std::make_unique<Encoder>(size, framesPerSecond)) {
    th_comment comment;
    th_comment_init(&comment);
    ogg_packet packet;
    ogg_page page;
    while (th_encode_flushheader(_encoder->context, &comment, &packet) > 0) {
        ogg_stream_packetin(&_encoder->stream, &packet);
        if (_pages.empty() && ogg_stream_flush(&_encoder->stream, &page))
            _pages.push_back({Marks, BytesOf(page)});
    }
    while (ogg_stream_flush(&_encoder->stream, &page)) _pages.push_back({Headers, BytesOf(page)});
    th_comment_clear(&comment);
}

VideoWriter::~VideoWriter() = default;

void VideoWriter::Add(const Picture& picture) {
    if (picture.size != _size) throw std::invalid_argument("all pictures of a video have one size");
    if (_pictures++ > 0) Write(/*isLast=*/false);
    _encoder->Take(picture);
}

/// The picture that the encoder has: whether it is the last one shows only when the next one comes.
void VideoWriter::Write(bool isLast) {
    ogg_packet packet;
    ogg_page page;
    const auto keep = [&] {
        // A page in the middle of a large picture has no time of its own.
        const double time = th_granule_time(_encoder->context, ogg_page_granulepos(&page));
        _pages.push_back({std::max({time, _pages.back().time, 0.0}), BytesOf(page)});
    };
    while (th_encode_packetout(_encoder->context, isLast, &packet) > 0) {
        ogg_stream_packetin(&_encoder->stream, &packet);
        while (ogg_stream_pageout(&_encoder->stream, &page)) keep();
    }
    while (isLast && ogg_stream_flush(&_encoder->stream, &page)) keep();
}

void VideoWriter::AddSound(std::string_view sound) {
    ogg_sync_state sync;
    ogg_sync_init(&sync);
    std::memcpy(ogg_sync_buffer(&sync, static_cast<long>(sound.size())), sound.data(), sound.size());
    ogg_sync_wrote(&sync, static_cast<long>(sound.size()));
    ogg_page page;
    double time = Headers, rate = 1;
    while (ogg_sync_pageout(&sync, &page) == 1) {
        if (ogg_page_bos(&page)) {
            uint32_t samplesPerSecond = 0;  // behind the mark, the version and the number of channels
            std::memcpy(&samplesPerSecond, page.body + 12, sizeof samplesPerSecond);
            rate = samplesPerSecond;
        } else if (ogg_page_granulepos(&page) > 0) {
            time = static_cast<double>(ogg_page_granulepos(&page)) / rate;
        }
        _pages.push_back({ogg_page_bos(&page) ? Marks : time, BytesOf(page)});
    }
    ogg_sync_clear(&sync);
}

std::string VideoWriter::Finish(std::string_view sound) {
    Write(/*isLast=*/true);
    if (!sound.empty()) AddSound(sound);
    std::ranges::stable_sort(_pages, [](const Page& a, const Page& b) { return a.time < b.time; });
    std::string file;
    for (const Page& page : _pages) file += page.bytes;
    return file;
}

}  // namespace vantrel
