#pragma once

#include <deque>
#include <mutex>

#include "engine/audio/sample_reader.h"

namespace vantrel {

/// A sound that is heard while it comes: another thread adds to it, a little ahead of what is played.
class LiveSound : public ISampleReader {
public:
    int Channels() const override { return 2; }
    int SampleRate() const override { return 48000; }

    /// Empties it. The samples that come next begin at this time.
    void Restart(double seconds);
    /// Adds samples from this time on. If they do not follow on those before, they replace them.
    void Add(double seconds, std::span<const int16_t> samples);
    /// Says that no more samples will come.
    void Finish();
    /// The time until which there are samples, in seconds.
    double End() const;

    /// Gives nothing before there is enough to fill the buffer.
    size_t Read(std::span<int16_t> buffer) override;
    void Seek(float seconds) override;

private:
    void Begin(int64_t frame);
    int64_t Frames() const { return static_cast<int64_t>(_samples.size()) / 2; }

    mutable std::mutex _lock;
    std::deque<int16_t> _samples;
    int64_t _first = 0, _next = 0;  ///< frames: where the samples begin, and which one is read next
    bool _isComplete = false;
};

}  // namespace vantrel
