#pragma once

#include <cstdint>
#include <functional>
#include <span>

namespace vantrel {

/// What the player hears the game with, as the system's sound server chooses it. It may be there late, go, or
/// be started anew: while there is none, this looks for one.
class Loudspeaker {
public:
    /// Fills the next samples, stereo and interleaved. Another thread calls it.
    using Fill = std::function<void(std::span<int16_t>)>;

    Loudspeaker(int sampleRate, Fill fill);
    ~Loudspeaker();
    Loudspeaker(const Loudspeaker&) = delete;

    bool IsConnected() const { return _device != 0; }
    /// Once a frame.
    void Step(float seconds);
    void SetPaused(bool isPaused);

private:
    void Connect();
    void Disconnect();

    static constexpr float FirstWait = 3, LongestWait = 30;  ///< in seconds

    const int _sampleRate;
    const Fill _fill;
    uint32_t _device = 0;
    bool _isPaused = false;
    float _sinceSearch = 0, _wait = FirstWait;
};

}  // namespace vantrel
