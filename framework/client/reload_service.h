#pragma once

#include "framework/core/base_service.h"
#include "framework/stage/stage_service.h"

namespace vantrel {

class Clock;
class Input;

struct ReloadServiceConfig : BaseCommonServiceConfig {
    int AfkTimeoutSeconds = 900;
};
BOOST_DESCRIBE_STRUCT(ReloadServiceConfig, (BaseCommonServiceConfig), (AfkTimeoutSeconds))

/// Gives the server's connection up when nobody has touched the game for a long time, and starts the game
/// anew for a player who comes back to it after as long, once nothing is lost by that.
class ReloadService : public ConfiguredService<ReloadServiceConfig> {
public:
    ReloadService(const Input& input, const Clock& clock) : _input(input), _clock(clock) {}

    /// Whether the game starts anew as soon as it can.
    bool IsRestartDue() const { return _isRestartDue; }

protected:
    void Initialize() override;

private:
    void FocusChanged(bool hasFocus);
    void CountIdleTime(float seconds);
    void RestartWhenDue();

    const Input& _input;
    const Clock& _clock;
    float _afkTimerSeconds = 0;
    double _lastFocusChangedTimeSeconds = -1;  ///< below 0 once there was input
    bool _isRestartDue = false, _hasFocus = true;
    StageTurn _turn;  ///< to start anew
};

}  // namespace vantrel
