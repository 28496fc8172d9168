#include "game/goods/ads/daily_limit.h"

#include "game/ground/clock/date_time_utils.h"

namespace vantrel {

bool IsLeftToday(int64_t& countedDay, int& used, int maxPerDay) {
    using namespace std::chrono;
    using Ticks = duration<int64_t, std::ratio<1, 10'000'000>>;
    constexpr sys_days beginning = year(1601) / January / 1;
    const Ticks now = DateTimeUtils::GetUtcNow() - UtcTime(beginning);
    if (floor<days>(Ticks(countedDay)) != floor<days>(now)) {
        countedDay = now.count();
        used = 0;
    }
    return maxPerDay == 0 || used < maxPerDay;
}

}  // namespace vantrel
