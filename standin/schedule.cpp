#include "standin/schedule.h"

#include <atomic>

#include "engine/base/clock.h"

namespace vantrel {

namespace {

std::atomic<int64_t> steppedNow = 0;  ///< 0 while nobody steps it

}  // namespace

int64_t NowMs() {
    if (const int64_t now = steppedNow) return now;
    return DeviceUtc().time_since_epoch().count();
}

void StepNowMs(int64_t now) { steppedNow = now; }

Value Scheduled(const Value& feature, int64_t nowMs) {
    const Value* cycle = feature.Find("cycle");
    if (!cycle || !cycle->Find("days")) return feature;
    constexpr int64_t hour = 3'600'000, day = 24 * hour, firstMonday = 4 * day;  // 1970 began on a Thursday
    const auto lengthOf = [&](const char* name, int64_t unit) {
        const Value* length = cycle->Find(name);
        return length ? static_cast<int64_t>(length->Number() * static_cast<double>(unit)) : 0;
    };
    const int64_t length = lengthOf("days", day), pause = lengthOf("pauseHours", hour);
    if (length <= 0 || pause < 0 || pause >= length) return feature;
    const int64_t firstStart = firstMonday + lengthOf("startDay", day);
    const int64_t end = nowMs - (nowMs - firstStart) % length + length;
    const bool isPause = nowMs >= end - pause;

    Value now(Value::Map{{"data", *feature.Find("data")}, {"nextUpdateAt", isPause ? end : end - pause}});
    if (isPause) now["data"]["active"] = false;
    return now;
}

}  // namespace vantrel
