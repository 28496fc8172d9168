#pragma once

#include "engine/base/clock.h"
#include "engine/storage/preferences.h"
#include "engine/storage/protected_storage.h"
#include "framework/core/running_services.h"
#include "framework/core/service_resolver.h"
#include "framework/flow/mono_service.h"
#include "framework/flow/timer_service.h"
#include "test_support/text_assets.h"

namespace vantrel {

/// The services that everything hangs on, with a clock that the test moves.
struct CoreServices {
    /// `file` keeps the preferences, where a test needs a disk.
    explicit CoreServices(std::filesystem::path file = {}) : preferences(std::move(file)) {
        assets.data["config/production/MonoConfig"] = "{}";
        services.InitializeServices();
        services.Inject<MonoService>(std::shared_ptr<MonoService>(&hub, [](MonoService*) {}));
        services.Inject<TimerService>(std::shared_ptr<TimerService>(&timers, [](TimerService*) {}));
    }

    void Step(float seconds) {
        clock.Step(seconds);
        hub.Update();
        hub.LateUpdate();
    }

    Clock clock;
    TextAssets assets;
    Preferences preferences;
    ProtectedStorage credentials;
    ConfigResolver configs{assets, preferences};
    ServiceResolver services{configs};
    MonoService hub{clock};
    TimerService timers;
    RunningServices running{services};
};

}  // namespace vantrel
