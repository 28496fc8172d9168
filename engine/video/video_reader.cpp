#include "engine/video/video_reader.h"

#include <theora/theoradec.h>

#include <algorithm>
#include <cstring>
#include <vector>

namespace vantrel {

namespace {

constexpr uint64_t MostPixels = 4096 * 2304;
constexpr float MostFramesPerSecond = 240;
constexpr std::string_view VideoMark = "\x80theora", SoundMark = "\x01vorbis";

/// Colours as television has them: brightness, and how much bluer and redder than grey.
struct Rgb {
    uint8_t r, g, b;

    Rgb(int y, int u, int v) {
        const int light = 298 * (y - 16) + 128, blue = u - 128, red = v - 128;
        const auto byte = [](int value) { return static_cast<uint8_t>(std::clamp(value >> 8, 0, 255)); };
        r = byte(light + 409 * red);
        g = byte(light - 100 * blue - 208 * red);
        b = byte(light + 516 * blue);
    }
};

/// Fewer bits would show as stripes in a soft sky; a fine pattern hides them.
uint16_t Pack565(Rgb color, int x, int y) {
    static constexpr int Pattern[4][4] = {{0, 8, 2, 10}, {12, 4, 14, 6}, {3, 11, 1, 9}, {15, 7, 13, 5}};
    const int more = Pattern[y & 3][x & 3];
    const auto cut = [more](int part, int bits) {
        return std::min(part + (more >> (bits - 4)), 255) >> (8 - bits);
    };
    return static_cast<uint16_t>(cut(color.r, 5) << 11 | cut(color.g, 6) << 5 | cut(color.b, 5));
}

}  // namespace

struct VideoReader::File {
    struct Frame {
        size_t start, size;  ///< in `data`
        bool isWhole;        ///< needs none before it
    };

    File() {
        ogg_sync_init(&sync);
        th_info_init(&info);
        th_comment_init(&comment);
    }
    ~File() {
        if (isFound) ogg_stream_clear(&stream);
        ogg_sync_clear(&sync);
        th_setup_free(setup);
        th_decode_free(decoder);
        th_comment_clear(&comment);
        th_info_clear(&info);
    }

    bool Read(std::string_view file) {
        constexpr size_t Piece = 1 << 16;
        for (; !file.empty(); file.remove_prefix(std::min(Piece, file.size()))) {
            const std::string_view piece = file.substr(0, Piece);
            char* room = ogg_sync_buffer(&sync, static_cast<long>(piece.size()));
            if (!room) return false;
            std::memcpy(room, piece.data(), piece.size());
            ogg_sync_wrote(&sync, static_cast<long>(piece.size()));
            ogg_page page;
            for (int found = 0; (found = ogg_sync_pageout(&sync, &page)) != 0;) {
                if (found > 0 && !Take(page)) return false;
            }
        }
        return decoder && !frames.empty();
    }

    /// False for what is no video that we play.
    bool Take(ogg_page& page) {
        if (ogg_page_bos(&page)) {
            const std::string_view body(reinterpret_cast<const char*>(page.body),
                                        static_cast<size_t>(page.body_len));
            const bool isVideo = body.starts_with(VideoMark), isSound = body.starts_with(SoundMark);
            // Another film behind the first one, a second picture or sound, or something else.
            if (hasBegun || isVideo == isSound || (isVideo ? isFound : hasSound)) return false;
            hasSound |= isSound;
            if (isSound) return true;
            isFound = true;
            ogg_stream_init(&stream, ogg_page_serialno(&page));
        } else {
            hasBegun = true;
        }
        if (!isFound || ogg_page_serialno(&page) != stream.serialno) return true;
        ogg_stream_pagein(&stream, &page);
        ogg_packet packet;
        for (int found = 0; (found = ogg_stream_packetout(&stream, &packet)) != 0;) {
            if (found > 0 && !Take(packet)) return false;
        }
        return true;
    }

    bool Take(ogg_packet& packet) {
        if (!decoder) {
            const int headers = th_decode_headerin(&info, &comment, &setup, &packet);
            if (headers != 0) return headers > 0;
            if (!IsSensible()) return false;
            decoder = th_decode_alloc(&info, setup);
            if (!decoder) return false;
        }
        if (frames.size() == MostFrames) return false;
        const size_t size = static_cast<size_t>(packet.bytes);
        frames.push_back({data.size(), size, th_packet_iskeyframe(&packet) == 1});
        data.append(reinterpret_cast<const char*>(packet.packet), size);
        return true;
    }

    bool IsSensible() const {
        return uint64_t{info.frame_width} * info.frame_height <= MostPixels && info.pic_width > 0 &&
               info.pic_height > 0 && info.fps_numerator > 0 && info.fps_denominator > 0 &&
               FramesPerSecond() >= 1 && FramesPerSecond() <= MostFramesPerSecond;
    }
    float FramesPerSecond() const {
        return static_cast<float>(info.fps_numerator) / static_cast<float>(info.fps_denominator);
    }

    void Decode(const Frame& frame) {
        ogg_packet packet{};
        packet.packet = reinterpret_cast<unsigned char*>(data.data() + frame.start);
        packet.bytes = static_cast<long>(frame.size);
        packet.granulepos = -1;
        if (th_decode_packetin(decoder, &packet, nullptr) == 0) hasPicture = true;
    }

    ogg_sync_state sync{};
    ogg_stream_state stream{};
    th_info info{};
    th_comment comment{};
    th_setup_info* setup = nullptr;
    th_dec_ctx* decoder = nullptr;
    bool isFound = false, hasSound = false, hasBegun = false, hasPicture = false;
    std::string data;
    std::vector<Frame> frames;
    int present = -1;
};

VideoReader::VideoReader(std::string_view file) : _file(std::make_unique<File>()) {
    if (!_file->Read(file)) {
        _file = nullptr;
        return;
    }
    _facts = {{static_cast<int>(_file->info.pic_width), static_cast<int>(_file->info.pic_height)},
              static_cast<int>(_file->frames.size()),
              _file->FramesPerSecond(),
              _file->hasSound};
}

VideoReader::~VideoReader() = default;

bool VideoReader::GoTo(int frame, const std::atomic<bool>& isUnwanted) {
    if (frame == _file->present) return true;
    int next = frame;
    while (next > 0 && next != _file->present + 1 && !_file->frames[static_cast<size_t>(next)].isWhole)
        --next;
    for (; next <= frame; ++next) {
        if (isUnwanted) return false;
        _file->Decode(_file->frames[static_cast<size_t>(next)]);
        _file->present = next;
    }
    return true;
}

std::string VideoReader::Pixels(Vec2i corner, Vec2i part, Vec2i size, PixelFormat format) const {
    const bool isSmall = format == PixelFormat::Rgb565;
    std::string pixels(static_cast<size_t>(size.x) * static_cast<size_t>(size.y) * (isSmall ? 2 : 4), '\0');
    if (!_file->hasPicture) return pixels;
    th_ycbcr_buffer planes;
    th_decode_ycbcr_out(_file->decoder, planes);
    const th_info& info = _file->info;
    const int halfX = info.pixel_fmt != TH_PF_444, halfY = info.pixel_fmt == TH_PF_420;
    std::vector<int> columns(static_cast<size_t>(size.x));
    for (int x = 0; x < size.x; ++x) {
        columns[static_cast<size_t>(x)] =
            static_cast<int>(info.pic_x) + corner.x + static_cast<int>(int64_t{x} * part.x / size.x);
    }
    char* target = pixels.data();
    for (int y = 0; y < size.y; ++y) {
        const int row =
            static_cast<int>(info.pic_y) + corner.y + static_cast<int>(int64_t{y} * part.y / size.y);
        const auto line = [&](int plane, int at) {
            return planes[plane].data + std::ptrdiff_t{planes[plane].stride} * at;
        };
        const uint8_t *light = line(0, row), *blue = line(1, row >> halfY), *red = line(2, row >> halfY);
        for (int x = 0; x < size.x; ++x) {
            const int column = columns[static_cast<size_t>(x)];
            const Rgb color(light[column], blue[column >> halfX], red[column >> halfX]);
            if (isSmall) {
                const uint16_t packed = Pack565(color, x, y);
                std::memcpy(target, &packed, 2);
                target += 2;
            } else {
                const uint8_t whole[] = {color.r, color.g, color.b, 255};
                std::memcpy(target, whole, 4);
                target += 4;
            }
        }
    }
    return pixels;
}

}  // namespace vantrel
