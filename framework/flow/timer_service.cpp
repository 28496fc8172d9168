/*
 * Runs countdowns on the ticks of MonoService, in game time or in real time. Initialize derives
 * three real-time events from its updates, which carry the seconds since the last one of their
 * kind; a Timer subscribes to the event its options choose and adds up what it gets. A running
 * timer keeps itself alive through _self until StopTimer, which completion, disposal and callers
 * share. RetryLater and NetworkIsBack build the waits between server requests on top of that.
 */
#include "framework/flow/timer_service.h"

#include <cmath>

#include "engine/base/clock.h"
#include "framework/flow/mono_service.h"

namespace vantrel {

void TimerService::Initialize() {
    _monoService = GetService<MonoService>();
    if (!_monoService) return;
    // Real time comes from a clock that counts sleep and that the player can't set.
    const Clock& clock = _monoService->GetClock();
    _lastUpdateTime = _lastSlowUpdateTime = _lastPerSecondUpdateTime = clock.RealTime();
    const auto passOn = [](Event<float>& event, double& last, double now) {
        // The mark moves before the event is raised, so a timer started by a listener measures its
        // TimeBefore from this tick.
        const float seconds = static_cast<float>(now - std::exchange(last, now));
        event.Raise(seconds);
    };
    Listen(_monoService->OnUpdate, [=, this, &clock](float) {
        passOn(OnUpdateRealtime, _lastUpdateTime, clock.RealTime());
        // Whole seconds, or every countdown would now and then skip one. And not those of the game, which
        // stand still during a pause: whoever comes back and plays at once would be told that no life has
        // returned.
        const double seconds = std::floor(_lastUpdateTime - _lastPerSecondUpdateTime);
        // The rest below a second stays for later: with the mark at 10.0 and the clock at 12.7,
        // listeners get 2 and the mark moves to 12.0.
        if (seconds >= 1)
            passOn(OnPerSecondUpdateRealtime, _lastPerSecondUpdateTime, _lastPerSecondUpdateTime + seconds);
    });
    Listen(_monoService->OnSlowUpdate,
           [=, this](float) { passOn(OnSlowUpdateRealtime, _lastSlowUpdateTime, _lastUpdateTime); });
}

Event<float>* TimerService::Source(TimeMode timeMode, Mode mode) {
    if (!_monoService) return nullptr;
    const bool isRealTime = timeMode == TimeMode::RealTime;
    switch (mode) {
        case Mode::PerSecondUpdate:
            return isRealTime ? &OnPerSecondUpdateRealtime : &_monoService->OnPerSecondUpdate;
        case Mode::SlowUpdate:
            return isRealTime ? &OnSlowUpdateRealtime : &_monoService->OnSlowUpdate;
        case Mode::Update:
            break;
    }
    return isRealTime ? &OnUpdateRealtime : &_monoService->OnUpdate;
}

/// The real time that the next tick tells and that is over already.
double TimerService::TimeBefore(const Options& options) const {
    if (options.timeMode != TimeMode::RealTime) return 0;
    const double last = options.mode == Mode::PerSecondUpdate ? _lastPerSecondUpdateTime
                        : options.mode == Mode::SlowUpdate    ? _lastSlowUpdateTime
                                                              : _lastUpdateTime;
    return _monoService->GetClock().RealTime() - last;
}

std::shared_ptr<Timer> TimerService::StartTimer(float seconds, OnComplete onComplete, Options options) {
    if (IsDisposed() || !_monoService) return nullptr;
    const auto timer = std::make_shared<Timer>();
    timer->_timerID = ++_nextTimerID;
    if (seconds <= 0) {
        if (onComplete) Guard("timer", onComplete);
        return timer;
    }
    timer->_timerDuration = seconds;
    timer->_onComplete = std::move(onComplete);
    timer->_options = std::move(options);
    // Starts below zero in real time, since the next tick also brings time from before the start:
    // with the per-second mark at 100.0 and a start at 100.7 it begins at -0.7, and a tick of 1
    // second makes that 0.3.
    timer->_elapsedTime = -TimeBefore(timer->_options);
    timer->_service = this;
    timer->_self = timer;
    timer->_isActive = true;
    timer->_disposal = OnDisposed.Add([raw = timer.get()] { raw->StopTimer(); });
    timer->UnpauseTimer();
    return timer;
}

std::shared_ptr<Timer> TimerService::StartTimerMs(int64_t milliseconds, OnComplete onComplete,
                                                  Options options) {
    return StartTimer(static_cast<float>(milliseconds) * 0.001f, std::move(onComplete), std::move(options));
}

std::shared_ptr<Timer> TimerService::RetryLater(float& backoff, OnComplete ask, float leastShare) {
    // With a backoff of 8 and the default share the wait is 4 to 8 seconds and the next backoff
    // 16; a backoff of 400 becomes 600, the limit.
    const float wait = backoff * _chance.Range(leastShare, 1.0f);
    backoff = std::min(2 * backoff, LongestWait);
    const auto timer = StartTimer(wait, std::move(ask), {.timeMode = TimeMode::RealTime, .onTick = {}});
    if (timer) {
        timer->_networkBack = _onNetworkBack.Add(
            [this, raw = timer.get()] { raw->EndWithin(_chance.Range(1.0f, _longestAfterwards)); });
    }
    return timer;
}

void TimerService::NetworkIsBack() {
    if (!_monoService) return;
    constexpr float usual = 20;
    const double now = _monoService->GetClock().RealTime();
    const bool isSoonAgain = now - std::exchange(_networkBackAt, now) < LongestWait;
    _longestAfterwards = isSoonAgain ? std::min(2 * _longestAfterwards, LongestWait) : usual;
    // EndWithin only changes durations and runs no callback, so no new wait can slip in before
    // Clear drops the subscriptions.
    _onNetworkBack.Raise();
    _onNetworkBack.Clear();
}

void TimerService::StopTimer(const std::shared_ptr<Timer>& timer) {
    if (timer) timer->StopTimer();
}

void TimerService::Dispose() {
    if (IsDisposed()) return;
    // Stops the active timers, paused ones too, without completing them.
    OnDisposed.Raise();
    _monoService = nullptr;
    BaseService::Dispose();
}

void Timer::PauseTimer() { _updates.End(); }

void Timer::UnpauseTimer() {
    if (!_isActive) return;
    Event<float>* source = _service->Source(_options.timeMode, _options.mode);
    if (source) _updates = source->Add([this](float delta) { Update(delta); });
}

void Timer::StopTimer() {
    if (!_isActive) return;
    _isActive = false;
    _timerDuration = _elapsedTime = 0;
    _updates.End();
    _disposal.End();
    _networkBack.End();
    // Locals die in reverse order, so the callbacks below go first and the timer's hold on itself
    // last.
    const std::shared_ptr<Timer> self = std::move(_self);  // the callbacks may own what owns this timer
    const TimerService::OnComplete onComplete = std::exchange(_onComplete, nullptr);
    const TimerService::OnTick onTick = std::exchange(_options.onTick, nullptr);
}

void Timer::EndWithin(float seconds) {
    // Can only shorten: a wait of 300 seconds with 100 elapsed and 20 given ends at 120, while one
    // of 110 stays. A negative start counts as zero.
    _timerDuration = std::min(_timerDuration, std::max(_elapsedTime, 0.0) + static_cast<double>(seconds));
}

void Timer::Update(float delta) {
    // onTick may stop the timer, which releases _self; this copy keeps the object until the method
    // ends.
    const std::shared_ptr<Timer> self = _self;
    _elapsedTime += static_cast<double>(delta);
    if (const auto onTick = _options.onTick) onTick(SecondsLeft());
    if (!_isActive || _elapsedTime < _timerDuration) return;

    const TimerService::OnComplete onComplete = _onComplete;
    if (_options.recurring) {
        // What runs over is kept, and a tick completes at most once: with a duration of 1 and 3.5
        // elapsed, 2.5 remain and the next tick completes again.
        _elapsedTime -= _timerDuration;
    } else {
        // Comes before the callback, which therefore sees an inactive timer. The copy above is
        // needed because StopTimer empties the member.
        StopTimer();
    }
    if (onComplete) Guard("timer", onComplete);
}

}  // namespace vantrel
