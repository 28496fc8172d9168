#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

namespace vantrel {

/// Gives the samples of a sound, from any place on.
class ISampleReader {
public:
    virtual ~ISampleReader() = default;

    virtual int Channels() const = 0;
    virtual int SampleRate() const = 0;
    /// Fills the buffer with interleaved samples, and gives the number of frames: less than asked for only at
    /// the end.
    virtual size_t Read(std::span<int16_t> buffer) = 0;
    virtual void Seek(float seconds) = 0;
};

}  // namespace vantrel
