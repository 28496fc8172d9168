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

    /// What comes next begins there.
    void Restart(double seconds);
    /// What does not follow on the samples before it begins anew, too.
    void Add(double seconds, std::span<const int16_t> samples);
    /// There are no more.
    void Finish();
    /// Until when it is there, in seconds.
    double End() const;

    /// Nothing before there is enough to fill the room.
    size_t Read(std::span<int16_t> room) override;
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
