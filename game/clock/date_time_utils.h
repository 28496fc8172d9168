#pragma once

#include <string>

#include "engine/base/clock.h"
#include "framework/core/result.h"
#include "framework/flow/time_utils.h"

namespace vantrel {

class MonoService;

/// The time by which the game lives: asked of a time server once, and then moved on by a clock that the player cannot
/// set. Until it is known, the device's own time serves.
class DateTimeUtils {
public:
    /// Always succeeds, in a later frame.
    static void Init(MonoService& hub, const std::string& host, int port, Done onComplete);

    static UtcTime GetUtcNow();
    static UnixMs GenerateRelativeTimestamp(int64_t addSeconds = 0) { return ToUnixMs(GetUtcNow()) + addSeconds * 1000; }
    /// Below 0 once it has passed.
    static int64_t SecondsLeft(UnixMs endsAt) { return (endsAt - GenerateRelativeTimestamp()) / 1000; }

private:
    inline static const Clock* _clock = nullptr;
    inline static UtcTime _dateTime;
    inline static double _fetchTime = 0;
};

}  // namespace vantrel
