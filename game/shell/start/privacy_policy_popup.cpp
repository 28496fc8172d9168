#include "game/shell/start/privacy_policy_popup.h"

#include "engine/device/device.h"
#include "engine/scene/scene.h"
#include "engine/storage/preferences.h"
#include "framework/controllers/controller_factory.h"
#include "framework/flow/ab_testing_service.h"
#include "framework/popups/popup_service.h"
#include "game/player/login/server_service.h"

namespace vantrel {

namespace {

constexpr char PrivacyPolicyCompleteKey[] = "PrivacyPolicy";

}  // namespace

void PrivacyPolicyPopupController::Ask(ServiceResolver& services, Done onAccepted) {
    auto* factory = services.Resolve<ControllerFactory>();
    auto* popups = services.Resolve<PopupService>();
    if (factory->GetScene().Engine().preferences->GetInt(PrivacyPolicyCompleteKey) == 1 ||
        services.Resolve<ABTestingService>()->FlagEnabled("privacy_policy_disabled", false) ||
        !popups->IsInitialized()) {  // then nobody can be asked until the next start
        return Report(onAccepted);
    }
    popups->Show(factory->Create<PrivacyPolicyPopupController>(std::move(onAccepted)),
                 PopupDisplayMode::Regular,
                 {.OverrideSortingLayerName = SortingLayer::System,
                  .AllowedClosingByHotkey = false,
                  .CloseOnBlockerClick = false});
}

void PrivacyPolicyPopupController::OnViewLoaded() {
    Listen(View()->_privacyPolicyBtn, [this] {
        const auto* config = GetConfig<PrivacyPolicyConfig>();
        if (config)
            View()->Engine().device->OpenUrl(GetService<ServerService>()->PageAt(config->PrivacyPolicyUrl));
    });
    Listen(View()->_continueBtn, [this] {
        Preferences& preferences = *View()->Engine().preferences;
        preferences.SetInt(PrivacyPolicyCompleteKey, 1);
        preferences.Save();
        View()->Close();
        Report(std::exchange(_onAccepted, {}));
    });
}

}  // namespace vantrel
