#include "engine/audio/vorbis_reader.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cmath>
#include <cstring>

namespace vantrel {

/// A file that claims more would take more memory than there is.
static constexpr int MostSamplesPerSecond = 192000;

struct VorbisReader::File {
    std::string_view bytes;
    size_t position = 0;
    OggVorbis_File vorbis{};

    static size_t Read(void* target, size_t size, size_t count, void* self) {
        File& file = *static_cast<File*>(self);
        const size_t bytes = std::min(size * count, file.bytes.size() - file.position);
        std::memcpy(target, file.bytes.data() + file.position, bytes);
        file.position += bytes;
        return size ? bytes / size : 0;
    }
    static int Seek(void* self, ogg_int64_t offset, int from) {
        File& file = *static_cast<File*>(self);
        const auto size = static_cast<ogg_int64_t>(file.bytes.size());
        const ogg_int64_t base = from == SEEK_SET   ? 0
                                 : from == SEEK_CUR ? static_cast<ogg_int64_t>(file.position)
                                                    : size;
        if (base + offset < 0 || base + offset > size) return -1;
        file.position = static_cast<size_t>(base + offset);
        return 0;
    }
    static long Tell(void* self) { return static_cast<long>(static_cast<File*>(self)->position); }
};

VorbisReader::VorbisReader(std::string_view encoded) : _file(std::make_unique<File>()) {
    _file->bytes = encoded;
    if (ov_open_callbacks(_file.get(), &_file->vorbis, nullptr, 0,
                          {&File::Read, &File::Seek, nullptr, &File::Tell}) != 0) {
        _file = nullptr;
        return;
    }
    const vorbis_info* info = ov_info(&_file->vorbis, -1);
    _channels = info->channels;
    _sampleRate = static_cast<int>(info->rate);
    // In a damaged one there may be nothing to hear, and the library would divide by zero as soon as somebody
    // looks for a place in it.
    int16_t first[2];
    if (_channels < 1 || _channels > 2 || _sampleRate < 1 || _sampleRate > MostSamplesPerSecond ||
        Read(first) == 0) {
        ov_clear(&_file->vorbis);
        _file = nullptr;
        return;
    }
    Seek(0);
}

VorbisReader::~VorbisReader() {
    if (_file) ov_clear(&_file->vorbis);
}

float VorbisReader::Length() const {
    return _file ? static_cast<float>(std::max(ov_time_total(&_file->vorbis, -1), 0.0)) : 0;
}

size_t VorbisReader::Read(std::span<int16_t> buffer) {
    size_t filled = 0;
    while (_file && filled < buffer.size()) {
        int section = 0;
        const long bytes = ov_read(&_file->vorbis, reinterpret_cast<char*>(buffer.data() + filled),
                                   static_cast<int>(std::min<size_t>((buffer.size() - filled) * 2, 1 << 16)),
                                   0, 2, 1, &section);
        if (bytes == OV_HOLE) continue;
        if (bytes <= 0) break;
        filled += static_cast<size_t>(bytes) / 2;
    }
    return filled / static_cast<size_t>(_channels);
}

void VorbisReader::Seek(float seconds) {
    if (_file) ov_pcm_seek(&_file->vorbis, std::llround(static_cast<double>(seconds) * _sampleRate));
}

}  // namespace vantrel
