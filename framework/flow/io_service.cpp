#include "framework/flow/io_service.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "framework/core/debugger.h"
#include "framework/flow/mono_service.h"

namespace vantrel {

void IOService::Initialize() {
    auto* frames = GetService<MonoService>();
    Listen(frames->OnUpdate, [this, frames, interval = std::max(Config().Interval, 1)](float) {
        if (_actionsQueue.empty() || frames->GetClock().Frame() % interval != 0) return;
        const auto action = std::move(_actionsQueue.front());
        _actionsQueue.pop_front();
        action();
    });
}

void IOService::AddAction(std::function<void()> action) {
    if (!action) return;
    if (!IsInitialized() || IsDisposed()) return action();
    Debugger::Log("Adding IO action to queue at position: " + std::to_string(_actionsQueue.size()));
    _actionsQueue.push_back(std::move(action));
}

void IOService::Dispose() {
    _actionsQueue.clear();
    BaseService::Dispose();
}

}  // namespace vantrel
