#pragma once

#include <functional>
#include <vector>

#include "engine/base/event.h"
#include "framework/core/base_service.h"

namespace vantrel {

class Clock;

struct MonoConfig : BaseServiceConfig {
    int SlowUpdateRate = 10;  ///< frames between two slow updates
};
BOOST_DESCRIBE_STRUCT(MonoConfig, (BaseServiceConfig), (SlowUpdateRate))

/// Where the frames enter everything above the engine. It passes each one on and adds three rhythms: waits
/// for a number of frames, about once a second, and every so many frames.
class MonoService : public ConfiguredService<MonoConfig> {
public:
    explicit MonoService(const Clock& clock) : _clock(clock) {}

    /// Raised with the seconds since the last one.
    Event<float> OnUpdate, OnSlowUpdate, OnLateUpdate, OnPerSecondUpdate;
    Event<float> OnFixedUpdate;  ///< 50 times a second of game time, several times in a long frame
    Event<bool> OnApplicationFocusEvent, OnApplicationPauseEvent;
    Event<> OnApplicationQuitEvent;

    /// Calls back in the first frame whose number is at least the current one plus `frames`: with 0 still in
    /// this frame when asked from `OnUpdate`.
    void WaitForUpdateFrames(int frames, std::function<void()> callback);
    void WaitForLateUpdateFrames(int frames, std::function<void()> callback);

    const Clock& GetClock() const { return _clock; }

    // For the run loop.
    void Update();
    void LateUpdate();
    void FocusChanged(bool hasFocus);
    void PauseChanged(bool isPaused);
    void ApplicationQuit();

    void Dispose() override;

protected:
    void Initialize() override { _slowUpdateRate = Config().SlowUpdateRate; }

private:
    struct WaitForFramesHandler {
        int64_t frame;
        std::function<void()> callback;
    };

    void RunDue(std::vector<WaitForFramesHandler>& waits) const;

    const Clock& _clock;
    std::vector<WaitForFramesHandler> _waitForNextFrameUpdate, _waitForNextFrameLateUpdate;
    float _fixedTimeSum = 0;
    int _slowUpdateRate = 10, _slowUpdateFrameCount = 0;
    float _slowUpdateTimeSum = 0, _perSecondUpdateTimeSum = 0;
    bool _applicationQuitting = false;
};

}  // namespace vantrel
