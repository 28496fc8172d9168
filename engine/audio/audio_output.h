#pragma once

#include <cstdint>
#include <functional>
#include <future>
#include <memory>
#include <span>

namespace vantrel {

/// The audio device that the system's sound server chooses. It may be there late, go, or be started anew:
/// while there is none, this looks for one. A server may also block for minutes, so only a thread of its own
/// calls it.
class AudioOutput {
public:
    /// Fills the next samples, stereo and interleaved. Another thread calls it.
    using Fill = std::function<void(std::span<int16_t>)>;

    AudioOutput(int sampleRate, Fill fill);
    ~AudioOutput();
    AudioOutput(const AudioOutput&) = delete;

    /// Whether a device takes the samples: there may be none, or one that stands still.
    bool IsPlaying() const;
    /// Plays silence, or goes on.
    void SetPaused(bool isPaused);

private:
    class Stream;

    const std::shared_ptr<Stream> _stream;
    std::future<void> _end;  ///< of the thread
};

}  // namespace vantrel
