#pragma once

#include <cstdint>
#include <functional>
#include <future>
#include <memory>
#include <span>

namespace vantrel {

/// What the player hears the game with, as the system's sound server chooses it. It may be there late, go, or
/// be started anew: while there is none, this looks for one. A server may also say nothing for minutes, so
/// only a thread of its own speaks with it, and nobody else waits for an answer.
class Loudspeaker {
public:
    /// Fills the next samples, stereo and interleaved. Another thread calls it.
    using Fill = std::function<void(std::span<int16_t>)>;

    Loudspeaker(int sampleRate, Fill fill);
    ~Loudspeaker();
    Loudspeaker(const Loudspeaker&) = delete;

    /// Whether a device takes the samples: there may be none, or one that stands still.
    bool IsPlaying() const;
    /// Plays silence, or goes on.
    void SetPaused(bool isPaused);

private:
    class Line;

    const std::shared_ptr<Line> _line;
    std::future<void> _end;  ///< of the thread
};

}  // namespace vantrel
