#include "standin/schedule.h"

namespace vantrel {

Value Scheduled(const Value& feature, int64_t nowMs) {
    const Value* cycle = feature.Find("cycle");
    if (!cycle || !cycle->Find("days")) return feature;
    constexpr int64_t hour = 3'600'000, firstMonday = 4 * 24 * hour;  // 1970 began on a Thursday
    const auto length = static_cast<int64_t>(cycle->Find("days")->Number() * 24 * hour);
    const Value* pauseHours = cycle->Find("pauseHours");
    const auto pause = pauseHours ? static_cast<int64_t>(pauseHours->Number() * hour) : 0;
    if (length <= 0 || pause < 0 || pause >= length) return feature;
    const int64_t end = nowMs - (nowMs - firstMonday) % length + length;
    const bool isPause = nowMs >= end - pause;

    Value now(Value::Map{{"data", *feature.Find("data")}, {"nextUpdateAt", isPause ? end : end - pause}});
    if (isPause) now["data"]["active"] = false;
    return now;
}

}  // namespace vantrel
