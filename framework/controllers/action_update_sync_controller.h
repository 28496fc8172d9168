#pragma once

#include <functional>

#include "framework/controllers/base_controller.h"
#include "framework/flow/mono_service.h"

namespace vantrel {

/// Coalesces what is asked for any number of times in a frame: it is done once, at the frame's end. The last
/// wish counts.
class ActionUpdateSyncController : public BaseController {
public:
    void Sync(std::function<void()> action) { _action = std::move(action); }

protected:
    void OnInitialize(Done operationComplete) override {
        Listen(GetService<MonoService>()->OnLateUpdate, [this](float) {
            if (const auto action = std::exchange(_action, nullptr)) action();
        });
        Report(operationComplete);
    }

private:
    std::function<void()> _action;
};

}  // namespace vantrel
