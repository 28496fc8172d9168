#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/clock.h"

namespace vantrel {

class MonoService;
class UdpQuery;

/// A moment as milliseconds since 1970 in UTC: what servers send and the saved record keeps.
using UnixMs = int64_t;

inline UnixMs ToUnixMs(UtcTime time) { return time.time_since_epoch().count(); }

/// Ticks are steps of 100 ns since the year 1: so the first games counted, and what they began goes on.
constexpr int64_t TicksPerMs = 10'000, TicksAt1970 = 621'355'968'000'000'000;

constexpr int64_t ToTicks(UnixMs time) { return time * TicksPerMs + TicksAt1970; }
constexpr UnixMs FromTicks(int64_t ticks) { return (ticks - TicksAt1970) / TicksPerMs; }

namespace TimeUtils {

/// The same moment as the clock on the player's wall shows it.
UtcTime ToLocal(UtcTime time);

/// Whether a span of time is on. A start of 0 has always been, an end of 0 never comes.
bool IsTimeSpanCurrentlyActive(UnixMs startAt, UnixMs endsAt, UnixMs now);

/// The time of day out of an SNTP answer; none when it is no such answer.
std::optional<UtcTime> GetNtpReceiveTimestamp(std::string_view reply);

/// Asks a time server by SNTP, without holding up the game. Without a sound answer within two seconds the
/// device's clock serves. Calls back once, in a later frame.
void GetNetworkUtc(MonoService& hub, const std::string& host, int port,
                   std::function<void(UtcTime)> onComplete);

}  // namespace TimeUtils

/// A window of time that may come again and again: `durationMS` long, every `intervalMS`.
class Recurrence {
public:
    enum class State { NotStarted = 0, Active = 1, Pending = 2, Expired = 3 };
    struct RecurrenceStatus {
        State state;
        UnixMs timeMS;  ///< until it starts, ends, or comes again; 0 or less once it has expired
    };

    Recurrence(UnixMs startTime, UnixMs endTime, UnixMs durationMS = -1, UnixMs intervalMS = -1)
        : _startTime(startTime), _endTime(endTime), _durationMS(durationMS), _intervalMS(intervalMS) {}
    /// What is on at this moment. The end of all does not shorten the last time.
    RecurrenceStatus GetRecurrenceStatus(UnixMs now) const;

private:
    UnixMs _startTime, _endTime, _durationMS, _intervalMS;
};

/// Measures how long something takes, for the log.
class Stopwatch {
public:
    int64_t ElapsedMilliseconds() const {
        return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() -
                                                                     _start)
            .count();
    }

private:
    std::chrono::steady_clock::time_point _start = std::chrono::steady_clock::now();
};

/// Stopwatches under a name, for what begins in one place and ends in another.
namespace StopwatchUtils {

void Start(const std::string& key);
/// The time that has passed, 0 when none runs under the key. The stopwatch runs on.
int64_t ElapsedMilliseconds(const std::string& key);
/// Gives the time that has passed and ends the stopwatch. On wish the log says it too.
int64_t Stop(const std::string& key, bool printResult = false);
inline void StopAndPrint(const std::string& key) { Stop(key, true); }

}  // namespace StopwatchUtils

}  // namespace vantrel
