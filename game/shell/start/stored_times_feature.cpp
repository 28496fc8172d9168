#include "game/shell/start/stored_times_feature.h"

#include <algorithm>
#include <cstdlib>

#include "engine/storage/files.h"
#include "framework/flow/mono_service.h"
#include "game/ground/clock/date_time_utils.h"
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

/// A name that the device changes at each of its starts; empty if it has none.
const std::string& BootId() {
    static const std::string id = ReadFile("/proc/sys/kernel/random/boot_id").value_or("");
    return id;
}

/// The milliseconds since the device has started. A script's time runs ahead of the device's, so the clock
/// counts on from where the game began.
int64_t Uptime(const Clock& clock) {
    static const double before = SecondsSinceBoot() - clock.RealTime();
    return static_cast<int64_t>((before + clock.RealTime()) * 1000);
}

std::optional<int64_t> PassedSince(const StoredTimesRecord& saved, int64_t uptime) {
    if (saved.savedInBoot.empty() || saved.savedInBoot != BootId() || saved.savedAtUptime > uptime) return {};
    return uptime - saved.savedAtUptime;
}

std::vector<StoredTime> TimesOf(const FeatureResolver& features) {
    std::vector<StoredTime> times;
    for (IKeepsTimes* feature : features.All<IKeepsTimes>()) {
        for (const StoredTime& time : feature->StoredTimes()) times.push_back(time);
    }
    return times;
}

}  // namespace

void StoredTimesFeature::SetRight(const std::vector<StoredTime>& times, UnixMs savedAt, UnixMs now,
                                  std::optional<int64_t> passed) {
    const bool hasDateChanged = passed && std::abs(now - savedAt - *passed) > Minute;
    constexpr int64_t day = 86'400'000;
    for (const StoredTime& stored : times) {
        const bool isInTicks = stored.kind == StoredTime::Kind::Ticks,
                   isMidnight = stored.kind == StoredTime::Kind::Midnight;
        const int64_t time = isInTicks ? FromTicks(stored.time) : stored.time;
        int64_t right = time;
        if (stored.kind == StoredTime::Kind::Bought && hasDateChanged && time > savedAt)
            right += now - savedAt - *passed;
        else if (savedAt > now && time > savedAt)
            right -= isMidnight ? (savedAt / day - now / day) * day : savedAt - now;
        if (stored.longest) {
            const int64_t latest = now + std::chrono::milliseconds(*stored.longest).count();
            const bool isOffer = stored.kind == StoredTime::Kind::Offer;
            if (right > latest) right = isOffer ? latest : isMidnight ? (now / day + 1) * day : now;
        }
        if (right != time) stored.time = isInTicks ? ToTicks(right) : right;
    }
}

void StoredTimesFeature::KeepWaits(const std::vector<StoredTime>& times, KeptWaits& kept, UnixMs savedAt,
                                   UnixMs now, std::optional<int64_t> passed) {
    if (now < savedAt) {
        if (kept.until >= savedAt) return;
        kept = {now, savedAt, {}};
        for (const StoredTime& stored : times) kept.byName[stored.name] = stored.time;
    } else if (now >= kept.until) {
        const bool isSetForward = passed && now - savedAt - *passed > Minute;
        // The device has started anew, and the last save was still nearer to the wrong date.
        const bool wasWrong = !passed && savedAt - kept.since < kept.until - savedAt;
        for (const StoredTime& stored : times) {
            if (stored.kind == StoredTime::Kind::Bought ? wasWrong : isSetForward)
                stored.time = std::max(stored.time, kept.byName[stored.name]);
        }
        kept = {};
    }
}

void StoredTimesFeature::Initialize() {
    auto* user = GetFeature<UserStateFeature>();
    const Clock& clock = GetService<MonoService>()->GetClock();
    Listen(user->OnUserStateFetched, [this, &clock](UserStateData& record) {
        auto& saved = record.Part<StoredTimesRecord>();
        const UnixMs now = ToUnixMs(DateTimeUtils::GetUtcNow());
        const auto passed = PassedSince(saved, Uptime(clock));
        const std::vector<StoredTime> times = TimesOf(*Features());
        KeepWaits(times, saved.waits, saved.savedAt, now, passed);
        SetRight(times, saved.savedAt, now, passed);
    });
    Listen(user->OnSaveUserState, [user, &clock](SaveUsrStateReason) {
        auto& saved = user->Part<StoredTimesRecord>();
        saved = {ToUnixMs(DateTimeUtils::GetUtcNow()), BootId(), Uptime(clock), std::move(saved.waits)};
    });
}

}  // namespace vantrel
