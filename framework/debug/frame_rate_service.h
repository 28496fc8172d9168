#pragma once

#include <functional>

#include "engine/text/label.h"
#include "framework/core/base_service.h"

namespace vantrel {

struct FrameRateServiceConfig : BaseServiceConfig {
    int TargetFrameRate = 60;
    bool ShowFPSCounter = false;
    std::string Style = "FPSCounter";  ///< the view file that draws the counter
};
BOOST_DESCRIBE_STRUCT(FrameRateServiceConfig, (BaseServiceConfig), (TargetFrameRate, ShowFPSCounter, Style))

/// How many frames a second are wanted, and on wish how many there are: in numbers, once a second.
class FrameRateService : public ConfiguredService<FrameRateServiceConfig> {
public:
    explicit FrameRateService(std::function<void(int)> setTargetFrameRate)
        : _setTargetFrameRate(std::move(setTargetFrameRate)) {}
    void Dispose() override;

protected:
    void Initialize() override;

private:
    const std::function<void(int)> _setTargetFrameRate;
    Ref<SceneObject> _fpsCounter;
};

/// Shows the frames a second for any view, several times a second.
class FPSCounterView : public Component {
public:
    void OnUpdate() override;

private:
    Ref<Label> _counterLabel;
    float _frequency = 0.1f, _wait = 0;

    BOOST_DESCRIBE_CLASS(FPSCounterView, (Component), (), (), (_counterLabel, _frequency))
};

}  // namespace vantrel
