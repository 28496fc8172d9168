/*
 * Keeps one known moment together with the clock reading at which it was set; the present is that
 * moment plus what the clock has counted since.
 */
#include "game/clock/date_time_utils.h"

#include "framework/flow/mono_service.h"

namespace vantrel {

void DateTimeUtils::Init(MonoService& hub, const std::string& host, int port, Done onComplete) {
    const auto synchronise = [&hub](UtcTime now) {
        _clock = &hub.GetClock();
        _dateTime = now;
        _fetchTime = _clock->RealTime();
    };
    synchronise(hub.GetClock().UtcNow());
    TimeUtils::GetNetworkUtc(hub, host, port, [synchronise, onComplete](UtcTime now) {
        synchronise(now);
        Report(onComplete);
    });
}

UtcTime DateTimeUtils::GetUtcNow() {
    if (!_clock) return std::chrono::time_point_cast<std::chrono::milliseconds>(std::chrono::system_clock::now());
    const double passed = _clock->RealTime() - _fetchTime;
    // A difference of 1.5 seconds adds 1500 milliseconds; fractions of a millisecond are cut off.
    return _dateTime + std::chrono::milliseconds(static_cast<int64_t>(passed * 1000));
}

}  // namespace vantrel
