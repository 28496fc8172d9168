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

private:
    std::shared_ptr<Timer> _timer;
};

}  // namespace vantrel
