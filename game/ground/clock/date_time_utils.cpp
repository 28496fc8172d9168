#include "game/ground/clock/date_time_utils.h"

#include "framework/flow/mono_service.h"

namespace vantrel {

/// Reads the clock of the game that runs, and is gone with it.
static std::weak_ptr<const std::function<UtcTime()>> running;

void DateTimeUtils::Init(MonoService& hub, const std::string& host, int port, Done onComplete) {
    GoOnFrom(hub.GetClock().UtcNow(), hub);
    TimeUtils::GetNetworkUtc(hub, host, port, [&hub, onComplete](UtcTime now) {
        GoOnFrom(now, hub);
        Report(onComplete);
    });
}

void DateTimeUtils::GoOnFrom(UtcTime now, MonoService& hub) {
    _now = now;
    const auto read = std::make_shared<const std::function<UtcTime()>>(
        [now, &clock = hub.GetClock(), start = hub.GetClock().RealTime()] {
            return now + std::chrono::milliseconds(static_cast<int64_t>((clock.RealTime() - start) * 1000));
        });
    running = read;
    _updates = hub.OnUpdate.Add([read](float) { _now = (*read)(); });
}

UtcTime DateTimeUtils::GetUtcNow() {
    // Not what the frame will be told later: when a device has slept, timers end before that.
    if (const auto read = running.lock()) return (*read)();
    if (_now != UtcTime{}) return _now;
    return DeviceUtc();
}

UtcTime DateTimeUtils::GetLocalNow() { return TimeUtils::ToLocal(GetUtcNow()); }

}  // namespace vantrel
