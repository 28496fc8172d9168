#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>

#include "engine/base/event.h"
#include "engine/base/random.h"
#include "framework/core/base_service.h"

namespace vantrel {

class MonoService;
class Timer;

/// Starts countdowns. Game time stands still while the application is paused; real time goes on, and the
/// first frame after the pause gets all of it at once.
class TimerService : public BaseService {
public:
    enum class TimeMode { GameTime = 0, RealTime = 1 };
    enum class Mode {
        Update = 0,
        PerSecondUpdate = 1,
        SlowUpdate = 2
    };  ///< how often a timer looks at the time
    using OnComplete = std::function<void()>;
    using OnTick = std::function<void(float secondsLeft)>;

    struct Options {
        TimeMode timeMode = TimeMode::GameTime;
        Mode mode = Mode::Update;
        bool recurring = false;
        OnTick onTick;
    };

    explicit TimerService(const Random& chance = Random()) : _chance(chance) {}

    /// Starts a countdown of so many seconds; 0 or less completes inside the call. The timer also runs when
    /// nobody keeps it; whoever does can pause and stop it. None from a service that is disposed or was never
    /// started.
    std::shared_ptr<Timer> StartTimer(float seconds, OnComplete onComplete, Options options);
    std::shared_ptr<Timer> StartTimer(float seconds, OnComplete onComplete) {
        return StartTimer(seconds, std::move(onComplete), {});
    }
    std::shared_ptr<Timer> StartTimerMs(int64_t milliseconds, OnComplete onComplete, Options options);
    std::shared_ptr<Timer> StartTimerMs(int64_t milliseconds, OnComplete onComplete) {
        return StartTimerMs(milliseconds, std::move(onComplete), {});
    }
    /// Waits, in real time, before a server is asked again that had nothing new to say, or no answer at all:
    /// exponential backoff with jitter. Each wait doubles `backoff`, which is the caller's next wait in
    /// seconds; up to ten minutes. Chance takes up to a half of a wait, or more of it with a smaller
    /// `leastShare`: or all games would ask in the same second when a server has broken down.
    std::shared_ptr<Timer> RetryLater(float& backoff, OnComplete ask, float leastShare = 0.5f);
    /// Shortens these waits to 1 to 20 seconds, by chance, since the network is back. One that comes and goes
    /// may be a server that breaks down whenever all games ask at once: each time within ten minutes doubles
    /// the longest of them. It shortens no wait twice, and leaves each `backoff` as it is.
    void NetworkIsBack();
    /// Stops a timer. One that is missing or over is ignored.
    static void StopTimer(const std::shared_ptr<Timer>& timer);

    Event<float> OnUpdateRealtime, OnSlowUpdateRealtime, OnPerSecondUpdateRealtime;
    Event<> OnDisposed;

    void Dispose() override;

protected:
    void Initialize() override;

private:
    friend class Timer;
    static constexpr float LongestWait = 600;  ///< in seconds, before a server is asked again

    Event<float>* Source(TimeMode timeMode, Mode mode);
    double TimeBefore(const Options& options) const;

    MonoService* _monoService = nullptr;
    Random _chance;
    int _nextTimerID = 0;
    double _lastUpdateTime = 0, _lastSlowUpdateTime = 0, _lastPerSecondUpdateTime = 0;
    Event<> _onNetworkBack;  ///< heard by those who wait to ask
    double _networkBackAt = -LongestWait;
    float _longestAfterwards = 0;  ///< that one of them waits then
};

/// One countdown.
class Timer : public std::enable_shared_from_this<Timer> {
public:
    int TimerID() const { return _timerID; }
    bool IsActive() const { return _isActive; }
    float SecondsLeft() const { return static_cast<float>(_timerDuration - std::max(_elapsedTime, 0.0)); }

    void PauseTimer();
    void UnpauseTimer();
    /// Stops it without calling the completion.
    void StopTimer();

private:
    friend class TimerService;

    void Update(float delta);
    void EndWithin(float seconds);

    int _timerID = 0;
    double _timerDuration = 0, _elapsedTime = 0;  ///< sums of frames, over days
    bool _isActive = false;
    TimerService::Options _options;
    TimerService::OnComplete _onComplete;
    TimerService* _service = nullptr;
    std::shared_ptr<Timer> _self;  ///< keeps a running timer alive
    Subscription _updates, _disposal, _networkBack;
};

}  // namespace vantrel
