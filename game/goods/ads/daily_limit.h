#pragma once

#include <cstdint>

namespace vantrel {

/// Whether something that may be had so many times a day, such as a gift for watching an advertisement, may
/// be had once more; 0 means no limit. Whoever takes it counts `used` up. `countedDay`, in units of 100 ns
/// since 1601, says when that count began; both are fields of the player's record, and begin anew with each
/// day.
bool IsLeftToday(int64_t& countedDay, int& used, int maxPerDay);

}  // namespace vantrel
