#include "game/shell/start/stored_times_feature.h"

#include <algorithm>
#include <cstdlib>
#include <ctime>

#include "engine/storage/files.h"
#include "game/events/collector/the_collector_records.h"
#include "game/events/jigsaw/puzzle_event_records.h"
#include "game/events/streak/streak_records.h"
#include "game/events/symbols/yin_yang_records.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/freebies/freebies_records.h"
#include "game/goods/shop/shop_records.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/lobby/quest/meta_quest_records.h"
#include "game/pastimes/calendar/reward_calendar.h"
#include "game/pastimes/cookie/fortune_cookie_records.h"
#include "game/pastimes/fortune/tiles_of_fortune_records.h"
#include "game/pastimes/zen/zen_zone_records.h"
#include "game/people/run/samurai_blitz_records.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

/// In the player's record.
struct StoredTimesRecord {
    int64_t savedAt = 0;
    std::string savedInBoot;
    int64_t savedAtUptime = 0;
    KeptWaits waits;
};
BOOST_DESCRIBE_STRUCT(StoredTimesRecord, (), (savedAt, savedInBoot, savedAtUptime, waits))

constexpr int64_t Minute = 60'000;  // clocks are never quite equal

/// Another one after each start of the device; empty when it does not tell.
const std::string& BootId() {
    static const std::string id = ReadFile("/proc/sys/kernel/random/boot_id").value_or("");
    return id;
}

/// In milliseconds since the device has started, asleep or not, whatever date is set.
int64_t Uptime() {
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return int64_t{now.tv_sec} * 1000 + now.tv_nsec / 1'000'000;
}

std::optional<int64_t> PassedSince(const StoredTimesRecord& saved) {
    if (saved.savedInBoot.empty() || saved.savedInBoot != BootId() || saved.savedAtUptime > Uptime())
        return {};
    return Uptime() - saved.savedAtUptime;
}

/// New ones at the end: `KeptWaits` counts on their order.
std::vector<StoredTime> TimesIn(UserStateData& user) {
    using std::chrono::hours;
    using Kind = StoredTime::Kind;
    const std::optional<hours> any;
    UserCurrencyData& owned = user.currencyData;
    return {
        {user.infiniteLivesExpireTime, any, Kind::Bought},
        {owned.infiniteUndoPuExpireTime, any, Kind::Bought},
        {owned.infiniteShufflePuExpireTime, any, Kind::Bought},
        {owned.infiniteThreeOutPuExpireTime, any, Kind::Bought},
        {user.Part<AdsRecord>().noAdsEndTime, any, Kind::Bought},
        {user.Part<ShopRecord>().dailyPackClaimTime, hours(0)},
        {user.Part<FreebiesRecord>().freebiesData.claimTime, hours(0)},
        {user.Part<MetaQuestRecord>().quest.startTime, hours(0), Kind::Ticks},
        {user.Part<WeeklyCalendarRecord>().weeklyCalendarData.retentionLossTime,
         hours(RewardCalendar::RetentionLossHours), Kind::Midnight},
        {user.Part<FortuneCookieRecord>().fortuneCookieData.nextFreeTime, any, Kind::Midnight},
        {user.Part<TilesOfFortuneRecord>().tilesOfFortuneData.cooldownAt, any},
        {user.Part<TheCollectorRecord>().theCollectorData.endsAt, any},
    };
}

std::vector<StoredCycle> CyclesIn(UserStateData& user, const GameContentData& content) {
    const auto endOf = [&](auto place) { return content.At(place).nextUpdateAt; };
    StreakRecord& streaks = user.Part<StreakRecord>();
    return {
        {streaks.winStreakEvent.endTime, endOf(&StreakSettings::winStreak)},
        {streaks.dragonStreakEvent.endTime, endOf(&StreakSettings::dragonStreak)},
        {user.Part<PuzzleEventRecord>().puzzleEventData.endTime,
         endOf(&PuzzleEventSettings::fragmentsOfClarity)},
        {user.Part<YinYangRecord>().yinYangEvent.endTime, endOf(&YinYangSettings::yinYangDash)},
        {user.Part<TheCollectorRecord>().theCollectorData.featureExpiresAt,
         endOf(&TheCollectorSettings::theCollector)},
        {user.Part<FortuneCookieRecord>().fortuneCookieData.featureExpiresAt,
         endOf(&FortuneCookieSettings::fortuneCookiesV2)},
        {user.Part<TilesOfFortuneRecord>().tilesOfFortuneData.expiresAt,
         endOf(&TilesOfFortuneSettings::tilesOfFortune)},
        {user.Part<ZenZoneRecord>().zenZoneData.expiresAt, endOf(&ZenZoneSettings::zenZone)},
        {user.Part<SamuraiBlitzRecord>().samuraiBlitzData.expiresAt,
         endOf(&SamuraiBlitzSettings::samuraiBlitz)},
    };
}

}  // namespace

void StoredTimesFeature::SetRight(const std::vector<StoredTime>& times, UnixMs savedAt, UnixMs now,
                                  std::optional<int64_t> passed) {
    const bool hasDateChanged = passed && std::abs(now - savedAt - *passed) > Minute;
    constexpr int64_t day = 86'400'000, ticksPerMs = 10'000, ticksAt1970 = 621'355'968'000'000'000;
    for (const StoredTime& stored : times) {
        const bool isInTicks = stored.kind == StoredTime::Kind::Ticks,
                   isMidnight = stored.kind == StoredTime::Kind::Midnight;
        const int64_t time = isInTicks ? (stored.time - ticksAt1970) / ticksPerMs : stored.time;
        int64_t right = time;
        if (stored.kind == StoredTime::Kind::Bought && hasDateChanged && time > savedAt)
            right += now - savedAt - *passed;
        else if (savedAt > now && time > savedAt)
            right -= isMidnight ? (savedAt / day - now / day) * day : savedAt - now;
        if (stored.longest && right > now + std::chrono::milliseconds(*stored.longest).count())
            right = isMidnight ? (now / day + 1) * day : now;
        if (right != time) stored.time = isInTicks ? right * ticksPerMs + ticksAt1970 : right;
    }
}

void StoredTimesFeature::KeepWaits(const std::vector<StoredTime>& times, KeptWaits& kept, UnixMs savedAt,
                                   UnixMs now, std::optional<int64_t> passed) {
    if (now < savedAt) {
        if (kept.until >= savedAt) return;
        kept = {savedAt, {}};
        for (const StoredTime& stored : times) kept.times.push_back(stored.time);
    } else if (now >= kept.until) {
        const bool isSetForward = passed && now - savedAt - *passed > Minute;
        for (size_t i = 0; isSetForward && i < std::min(times.size(), kept.times.size()); ++i) {
            if (times[i].kind != StoredTime::Kind::Bought)
                times[i].time = std::max(times[i].time, kept.times[i]);
        }
        kept = {};
    }
}

void StoredTimesFeature::SetRight(const std::vector<StoredCycle>& cycles) {
    for (const StoredCycle& cycle : cycles) {
        if (cycle.current) cycle.end = std::min(cycle.end, *cycle.current);
    }
}

void StoredTimesFeature::Initialize() {
    auto* user = GetFeature<UserStateFeature>();
    Listen(user->OnUserStateFetched, [](UserStateData& record) {
        auto& saved = record.Part<StoredTimesRecord>();
        const UnixMs now = ToUnixMs(DateTimeUtils::GetUtcNow());
        const auto passed = PassedSince(saved);
        const std::vector<StoredTime> times = TimesIn(record);
        KeepWaits(times, saved.waits, saved.savedAt, now, passed);
        SetRight(times, saved.savedAt, now, passed);
    });
    Listen(user->OnSaveUserState, [user](SaveUsrStateReason) {
        auto& saved = user->Part<StoredTimesRecord>();
        saved = {ToUnixMs(DateTimeUtils::GetUtcNow()), BootId(), Uptime(), std::move(saved.waits)};
    });
    Listen(GetFeature<GameContentFeature>()->OnGameContentFetched, [user](const GameContentData& content) {
        if (UserStateData* record = user->UserStateData()) SetRight(CyclesIn(*record, content));
    });
}

}  // namespace vantrel
