#include "framework/flow/mono_service.h"

#include "engine/base/clock.h"

namespace vantrel {

void MonoService::WaitForUpdateFrames(int frames, std::function<void()> callback) {
    _waitForNextFrameUpdate.push_back({_clock.Frame() + frames, std::move(callback)});
}

void MonoService::WaitForLateUpdateFrames(int frames, std::function<void()> callback) {
    _waitForNextFrameLateUpdate.push_back({_clock.Frame() + frames, std::move(callback)});
}

void MonoService::RunDue(std::vector<WaitForFramesHandler>& waits) const {
    for (size_t i = 0; i < waits.size();) {  // callbacks may add to the end
        if (waits[i].frame > _clock.Frame()) {
            ++i;
            continue;
        }
        const std::function<void()> callback = std::move(waits[i].callback);
        waits.erase(waits.begin() + static_cast<std::ptrdiff_t>(i));
        if (callback) Guard("frame wait", callback);
    }
}

void MonoService::Update() {
    if (!IsInitialized() || IsDisposed() || _applicationQuitting) return;
    const float delta = _clock.Delta();
    constexpr float FixedStep = 0.02f;
    _fixedTimeSum = OnFixedUpdate.IsEmpty() ? 0 : _fixedTimeSum + delta;
    for (; _fixedTimeSum >= FixedStep; _fixedTimeSum -= FixedStep) OnFixedUpdate.Raise(FixedStep);
    OnUpdate.Raise(delta);
    RunDue(_waitForNextFrameUpdate);

    _perSecondUpdateTimeSum += delta;
    if (_perSecondUpdateTimeSum >= 1) OnPerSecondUpdate.Raise(std::exchange(_perSecondUpdateTimeSum, 0.0f));

    _slowUpdateTimeSum += delta;
    if (++_slowUpdateFrameCount >= _slowUpdateRate) {
        _slowUpdateFrameCount = 0;
        OnSlowUpdate.Raise(std::exchange(_slowUpdateTimeSum, 0.0f));
    }
}

void MonoService::LateUpdate() {
    if (!IsInitialized() || IsDisposed() || _applicationQuitting) return;
    OnLateUpdate.Raise(_clock.Delta());
    RunDue(_waitForNextFrameLateUpdate);
}

void MonoService::FocusChanged(bool hasFocus) { OnApplicationFocusEvent.Raise(hasFocus); }

void MonoService::PauseChanged(bool isPaused) { OnApplicationPauseEvent.Raise(isPaused); }

void MonoService::ApplicationQuit() {
    if (std::exchange(_applicationQuitting, true)) return;
    OnApplicationQuitEvent.Raise();
}

void MonoService::Dispose() {
    OnUpdate.Clear();
    OnSlowUpdate.Clear();
    OnLateUpdate.Clear();
    OnFixedUpdate.Clear();
    OnPerSecondUpdate.Clear();
    OnApplicationFocusEvent.Clear();
    OnApplicationPauseEvent.Clear();
    OnApplicationQuitEvent.Clear();
    BaseService::Dispose();
}

}  // namespace vantrel
