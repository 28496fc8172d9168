#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>

namespace vantrel {

/// Decodes Ogg Vorbis out of memory, piece by piece. The bytes must outlive it.
class VorbisReader {
public:
    explicit VorbisReader(std::string_view encoded);
    ~VorbisReader();

    bool IsOpen() const { return _file != nullptr; }
    float Length() const;  ///< in seconds
    int Channels() const { return _channels; }
    int SampleRate() const { return _sampleRate; }

    /// Fills the room with interleaved samples; gives the number of frames, less than asked for only at the
    /// end.
    size_t Read(std::span<int16_t> room);
    void Seek(float seconds);

private:
    struct File;
    std::unique_ptr<File> _file;
    int _channels = 1, _sampleRate = 44100;
};

}  // namespace vantrel
