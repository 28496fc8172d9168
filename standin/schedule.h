#pragma once

#include <cstdint>

#include "engine/records/value.h"

namespace vantrel {

int64_t NowMs();

/// A feature's settings as the server sends them now. `"cycle": {"days": 7, "startDay": 2, "pauseHours": 6}`
/// in its file lets it come and go: its weeks begin that many days after Monday, the last hours of each are a
/// pause, and `nextUpdateAt` says when that changes.
Value Scheduled(const Value& feature, int64_t nowMs);

}  // namespace vantrel
