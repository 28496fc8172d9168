#pragma once

#include <cstdint>

#include "engine/records/value.h"

namespace vantrel {

/// The time of all servers here.
int64_t NowMs();
/// Sets the time of all servers. A script's time runs ahead of the real time, and its cycles would never end
/// without this.
void StepNowMs(int64_t now);

/// A feature's settings as the server sends them now. `"cycle": {"days": 7, "startDay": 2, "pauseHours": 6}`
/// in its file lets it come and go: its weeks begin that many days after Monday, the last hours of each are a
/// pause, and `nextUpdateAt` says when that changes.
Value Scheduled(const Value& feature, int64_t nowMs);

}  // namespace vantrel
