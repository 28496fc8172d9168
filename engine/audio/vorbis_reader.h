#pragma once

#include <memory>
#include <string_view>

#include "engine/audio/sample_reader.h"

namespace vantrel {

/// Decodes Ogg Vorbis out of memory, piece by piece. The bytes must outlive it.
class VorbisReader : public ISampleReader {
public:
    explicit VorbisReader(std::string_view encoded);
    ~VorbisReader() override;

    bool IsOpen() const { return _file != nullptr; }
    float Length() const;  ///< in seconds
    int Channels() const override { return _channels; }
    int SampleRate() const override { return _sampleRate; }

    size_t Read(std::span<int16_t> buffer) override;
    void Seek(float seconds) override;

private:
    struct File;
    std::unique_ptr<File> _file;
    int _channels = 1, _sampleRate = 44100;
};

}  // namespace vantrel
