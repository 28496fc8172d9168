#include "framework/client/reload_service.h"

#include "engine/base/clock.h"
#include "engine/input/input.h"
#include "framework/client/client.h"
#include "framework/flow/mono_service.h"
#include "framework/socket/socket_service.h"
#include "framework/states/fsm.h"

namespace vantrel {

void ReloadService::Initialize() {
    auto* mono = GetService<MonoService>();
    if (!mono) return;
    Listen(mono->OnApplicationFocusEvent, [this](bool hasFocus) { FocusChanged(hasFocus); });
    Listen(mono->OnUpdate, [this](float seconds) {
        CountIdleTime(seconds);
        RestartWhenDue();
    });
}

void ReloadService::CountIdleTime(float seconds) {
    _afkTimerSeconds += seconds;
    // Whoever is away may move the mouse over the game, and does so on the way back to it.
    if (_hasFocus && _input.HadAnyInput()) {
        _afkTimerSeconds = 0;
        _lastFocusChangedTimeSeconds = -1;
    }
    if (_afkTimerSeconds < static_cast<float>(Config().AfkTimeoutSeconds)) return;
    auto* socket = Services()->Find<SocketService>();
    if (socket && !socket->ForcedDisconnect())
        socket->ForceDisconnect("User is AFK", SocketDisconnectType::AFK);
}

void ReloadService::RestartWhenDue() {
    if (!_isRestartDue) return;
    const auto* fsm = Services()->Find<ClientFSM>();
    if (fsm && fsm->CurrentState() && !fsm->CurrentState()->CanBeInterrupted()) return _turn.End();
    _turn.Ask(Services()->Find<StageService>(), StageRole::Restart,
              [] { Client::RestartApplication("Restart after focus change"); });
}

void ReloadService::FocusChanged(bool hasFocus) {
    const double now = _clock.RealTime();
    _hasFocus = hasFocus;
    if (hasFocus && _lastFocusChangedTimeSeconds >= 0 &&
        now - _lastFocusChangedTimeSeconds >= Config().AfkTimeoutSeconds)
        _isRestartDue = true;
    _lastFocusChangedTimeSeconds = now;
    _afkTimerSeconds = 0;
}

}  // namespace vantrel
