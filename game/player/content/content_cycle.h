#pragma once

#include <functional>
#include <memory>

#include "framework/flow/timer_service.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/player/content/game_content_feature.h"

namespace vantrel {

/// Asks the server for a feature's settings again as soon as its time for them is over. Ends with its owner.
///
/// A server that goes on naming an end that has passed is asked with a growing backoff: it may be late
/// because it is busy, and everybody asks at once.
class ContentCycle {
public:
    /// How many seconds a server that is late is left alone at first.
    static constexpr float FirstWait = 5;

    ~ContentCycle() { Stop(); }

    /// Begins to wait, in place of the wait before. Calls back when the time is over, and when new settings
    /// have come.
    template <class Part, class T>
    void Follow(FeatureData<T> Part::*place, GameContentFeature& content, TimerService& timers,
                std::function<void()> onRenewed, std::function<void()> onOver = {}) {
        const int64_t end = content.GameContent(place).nextUpdateAt.value_or(0);
        if (end == 0) return Stop();
        const int64_t left = DateTimeUtils::SecondsLeft(end);
        // Who wins a level every few minutes would put a long wait off for ever.
        if (left <= 0 && _timer) return;
        Stop();
        const auto ask = [=, this, &content] {
            _timer = nullptr;
            if (onOver) onOver();
            content.Renew(place, onRenewed);
        };
        if (left <= 0) {
            _timer = timers.RetryLater(_backoff, ask);
            return;
        }
        _backoff = FirstWait;
        // The server's clock and ours need not agree to the second.
        _timer = timers.StartTimer(static_cast<float>(left + 1), ask,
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
    float _backoff = FirstWait;
};

}  // namespace vantrel
