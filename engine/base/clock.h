#pragma once

#include <chrono>
#include <cstdint>

namespace vantrel {

using UtcTime = std::chrono::sys_time<std::chrono::milliseconds>;

// What the device says at this moment. The game itself goes by a `Clock`.

/// The seconds since the device has started, asleep or not, whatever date is set.
double SecondsSinceBoot();
UtcTime DeviceUtc();

/// All that the game knows about time. The engine moves it once at the start of each frame, so that every
/// reader in a frame sees the same values; a test or a drive script steps it by hand.
class Clock {
public:
    /// Number of the current frame, counted from 1; the same for everybody within the frame.
    int64_t Frame() const { return _frame; }
    /// Seconds of game time since the last frame: never more than a third of a second, so that a pause of the
    /// process adds nothing to the game.
    float Delta() const { return _delta; }
    /// Seconds of game time since the start.
    double Time() const { return _time; }
    /// Seconds since the start that go on while the device sleeps and do not care about its date.
    double RealTime() const { return _realTime; }
    /// The device's own date and time. A player can set it; `RealTime` is for everything that must not be
    /// cheated.
    UtcTime UtcNow() const { return _utc; }

    /// Asks for the next frame in time, though nobody touches the game: for films, which want no touch.
    /// Counts for the present frame only.
    void KeepPace() { _pacedFrame = _frame; }
    bool KeepsPace() const { return _pacedFrame == _frame; }

    /// Begins the next frame: `seconds` have passed for the game, `realSeconds` in the world.
    void Step(double seconds, double realSeconds) {
        ++_frame;
        _delta = static_cast<float>(seconds);
        _time += _delta;
        _realTime += realSeconds;
        const auto newDate =
            std::chrono::milliseconds(static_cast<int64_t>((_realTime - _dateTakenAt) * 1000));
        _utc = _date + newDate;
    }
    void Step(double seconds) { Step(seconds, seconds); }

    /// Takes the device's date, which was read or changed.
    void SetUtc(UtcTime now) {
        _utc = _date = now;
        _dateTakenAt = _realTime;
    }

private:
    int64_t _frame = 0, _pacedFrame = 0;
    float _delta = 0;
    double _time = 0, _realTime = 0;
    UtcTime _utc{}, _date{};  ///< now, and the date as it was last read
    double _dateTakenAt = 0;  ///< the real time at which that was
};

}  // namespace vantrel
