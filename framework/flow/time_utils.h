#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/clock.h"

namespace vantrel {

class MonoService;
class UdpQuery;

/// Milliseconds since 1970 in UTC: what servers send and the saved record keeps.
using UnixMs = int64_t;

inline UnixMs ToUnixMs(UtcTime time) { return time.time_since_epoch().count(); }

namespace TimeUtils {

/// A start of 0 has always been, an end of 0 never comes.
bool IsTimeSpanCurrentlyActive(UnixMs startAt, UnixMs endsAt, UnixMs now);

/// The time of day out of a time server's answer; none when it is no such answer.
std::optional<UtcTime> GetNtpReceiveTimestamp(std::string_view reply);

/// Asks a time server, without holding up the game. Without a sound answer within two seconds the device's
/// clock serves. Calls back once, in a later frame.
void GetNetworkUtc(MonoService& hub, const std::string& host, int port,
                   std::function<void(UtcTime)> onComplete);

}  // namespace TimeUtils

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

}  // namespace vantrel
