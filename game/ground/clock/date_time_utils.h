#pragma once

#include <string>

#include "engine/base/event.h"
#include "framework/core/result.h"
#include "framework/flow/time_utils.h"

namespace vantrel {

class MonoService;

/// The game's clock. It asks a time server once and then goes on with a clock that the player cannot set;
/// until it has an answer, the device's own time serves.
class DateTimeUtils {
public:
    /// Asks the time server. Always succeeds, in a later frame.
    static void Init(MonoService& hub, const std::string& host, int port, Done onComplete);

    /// The time in UTC, the same for everybody within a frame.
    static UtcTime GetUtcNow();
    /// The same time as the clock on the player's wall shows it.
    static UtcTime GetLocalNow();
    static UnixMs GenerateRelativeTimestamp(int64_t addSeconds = 0) {
        return ToUnixMs(GetUtcNow()) + addSeconds * 1000;
    }
    /// The seconds until then. A second that has begun counts. Below 0 once the time has passed.
    static int64_t SecondsLeft(UnixMs endsAt) {
        return std::chrono::ceil<std::chrono::seconds>(UtcTime(std::chrono::milliseconds(endsAt)) -
                                                       GetUtcNow())
            .count();
    }

    /// The seconds until the next day begins in UTC, by which the server counts all days.
    static int64_t SecondsLeftToday() {
        return SecondsLeft(
            ToUnixMs(std::chrono::floor<std::chrono::days>(GetUtcNow()) + std::chrono::days(1)));
    }

private:
    static void GoOnFrom(UtcTime now, MonoService& hub);

    inline static UtcTime _now{};  ///< 1970 until `Init`
    inline static Subscription _updates;
};

}  // namespace vantrel
