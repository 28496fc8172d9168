#include "framework/client/reload_service.h"

#include "engine/base/clock.h"
#include "engine/input/input.h"
#include "framework/client/client.h"
#include "framework/flow/mono_service.h"

namespace vantrel {

void ReloadService::Initialize() {
    auto* mono = GetService<MonoService>();
    if (!mono) return;
    Listen(mono->OnApplicationFocusEvent, [this](bool hasFocus) { FocusChanged(hasFocus); });
    Listen(mono->OnUpdate, [this](float) {
        if (_input.HadAnyInput()) _lastFocusChangedTime = -1;
    });
}

void ReloadService::FocusChanged(bool hasFocus) {
    const double now = _clock.RealTime();
    if (hasFocus && _lastFocusChangedTime >= 0 && now - _lastFocusChangedTime >= Config().AfkTimeoutSeconds) {
        return Client::RestartApplication("Restart after focus change");
    }
    _lastFocusChangedTime = now;
}

void ReloadService::Dispose() { ConfiguredService::Dispose(); }

}  // namespace vantrel
