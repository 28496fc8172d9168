#include "game/ground/clock/date_time_utils.h"

#include "framework/flow/mono_service.h"

namespace vantrel {

void DateTimeUtils::Init(MonoService& hub, const std::string& host, int port, Done onComplete) {
    GoOnFrom(hub.GetClock().UtcNow(), hub);
    TimeUtils::GetNetworkUtc(hub, host, port, [&hub, onComplete](UtcTime now) {
        GoOnFrom(now, hub);
        Report(onComplete);
    });
}

void DateTimeUtils::GoOnFrom(UtcTime now, MonoService& hub) {
    _now = now;
    const Clock& clock = hub.GetClock();
    _updates = hub.OnUpdate.Add([now, &clock, start = clock.RealTime()](float) {
        _now = now + std::chrono::milliseconds(static_cast<int64_t>((clock.RealTime() - start) * 1000));
    });
}

UtcTime DateTimeUtils::GetUtcNow() {
    if (_now != UtcTime{}) return _now;
    return std::chrono::time_point_cast<std::chrono::milliseconds>(std::chrono::system_clock::now());
}

UtcTime DateTimeUtils::GetLocalNow() { return TimeUtils::ToLocal(GetUtcNow()); }

}  // namespace vantrel
