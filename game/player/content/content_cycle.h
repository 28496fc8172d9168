#pragma once

#include <algorithm>
#include <functional>
#include <memory>

#include "framework/flow/timer_service.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/player/content/game_content_feature.h"

namespace vantrel {

/// Asks the server for a feature's settings again as soon as its time for them is over. Ends with its owner.
class ContentCycle {
public:
    ~ContentCycle() { Stop(); }

    /// Begins to wait, in place of the wait before. Calls back when new settings have come.
    template <class Part, class T>
    void Follow(FeatureData<T> Part::*place, GameContentFeature& content, TimerService& timers,
                std::function<void()> onRenewed) {
        Stop();
        const auto end = content.GameContent(place).nextUpdateAt;
        if (!end) return;
        // The server's clock and ours need not agree to the second.
        constexpr int64_t shortestWait = 5;
        _timer = timers.StartTimer(
            static_cast<float>(std::max(DateTimeUtils::SecondsLeft(*end) + 1, shortestWait)),
            [place, &content, onRenewed] { content.Renew(place, onRenewed); },
            {.timeMode = TimerService::TimeMode::RealTime, .onTick = {}});
    }
    void Stop() { TimerService::StopTimer(std::exchange(_timer, nullptr)); }

    /// Whether a new cycle is on since the record was written, which keeps the end of its own; that is
    /// brought up to date. A cycle only follows an earlier one: what was reached in a later one, while the
    /// date was wrong, belongs to the one that is on.
    static bool HasNextBegun(int64_t& storedEnd, int64_t currentEnd) {
        constexpr int64_t largestCorrection = 100'000;  // by a server that has just told it
        const int64_t last = std::exchange(storedEnd, currentEnd);
        return currentEnd > last + largestCorrection;
    }

private:
    std::shared_ptr<Timer> _timer;
};

}  // namespace vantrel
