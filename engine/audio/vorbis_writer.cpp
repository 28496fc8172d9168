#include "engine/audio/vorbis_writer.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>

namespace vantrel {

std::string EncodeVorbis(std::span<const float> samples, int channels, int sampleRate) {
    std::string bytes;
    vorbis_info info;
    vorbis_info_init(&info);
    vorbis_encode_init_vbr(&info, channels, sampleRate, 0.45f);
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state state;
    vorbis_analysis_init(&state, &info);
    vorbis_block block;
    vorbis_block_init(&state, &block);
    ogg_stream_state stream;
    ogg_stream_init(&stream, /*serial=*/1);

    const auto write = [&bytes](const ogg_page& page) {
        bytes.append(reinterpret_cast<const char*>(page.header), static_cast<size_t>(page.header_len));
        bytes.append(reinterpret_cast<const char*>(page.body), static_cast<size_t>(page.body_len));
    };
    ogg_packet about, remarks, codes;
    vorbis_analysis_headerout(&state, &comment, &about, &remarks, &codes);
    for (ogg_packet* packet : {&about, &remarks, &codes}) ogg_stream_packetin(&stream, packet);
    ogg_page page;
    while (ogg_stream_flush(&stream, &page)) write(page);

    const size_t frames = samples.size() / static_cast<size_t>(channels);
    for (size_t start = 0; start <= frames;) {
        const size_t count = std::min<size_t>(frames - start, 1024);
        if (count > 0) {
            float** buffer = vorbis_analysis_buffer(&state, static_cast<int>(count));
            for (size_t i = 0; i < count; ++i) {
                for (int c = 0; c < channels; ++c)
                    buffer[c][i] =
                        samples[(start + i) * static_cast<size_t>(channels) + static_cast<size_t>(c)];
            }
        }
        vorbis_analysis_wrote(&state, static_cast<int>(count));  // nothing more to come after 0
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            ogg_packet packet;
            while (vorbis_bitrate_flushpacket(&state, &packet)) {
                ogg_stream_packetin(&stream, &packet);
                while (ogg_stream_pageout(&stream, &page)) write(page);
            }
        }
        if (count == 0) break;
        start += count;
    }
    while (ogg_stream_flush(&stream, &page)) write(page);

    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return bytes;
}

}  // namespace vantrel
