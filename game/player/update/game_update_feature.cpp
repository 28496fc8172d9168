#include "game/player/update/game_update_feature.h"

#include "framework/controllers/controller_factory.h"
#include "framework/overlays/system_alerts_service.h"
#include "framework/platform/device_service.h"
#include "framework/popups/popup_service.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/update/update_records.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

bool GameUpdateFeature::IsUpdateAvailable(UpdateType& updateType) const {
    const auto* user = GetFeature<UserStateFeature>()->UserStateData();
    return vantrel::IsUpdateAvailable(GetFeature<GameContentFeature>()->GameContent().Part<UpdateSettings>(),
                                      user ? user->currentLevel : 0, updateType);
}

void GameUpdateFeature::Show(UpdateType type, Done onClose) {
    const bool isForced = type == UpdateType::Forced;
    auto popup = GetService<ControllerFactory>()->Create<UpdatePopupController>(
        isForced ? "ForceUpdatePopup" : "OptionalUpdatePopup");
    popup->Closed = [onClose = std::move(onClose)] { Report(onClose); };
    GetService<PopupService>()->Show(std::move(popup), PopupDisplayMode::Regular,
                                     {.OverrideSortingLayerName = SortingLayer::System,
                                      .AllowedClosingByHotkey = !isForced,
                                      .CloseOnBlockerClick = false});
}

void UpdatePopupController::OnViewLoaded() {
    Listen(View()->_updateButton, [this] {
        GetService<DeviceService>()->OpenAppStore([this](const Result& result) {
            if (result.Success()) return;
            GetService<SystemAlertsService>()->ShowAlertMessage(
                {"Update", "Please get the new version where you got the game, and start it again.",
                 "All right", ""});
        });
    });
}

bool IsUpdateAvailable(const UpdateSettings& settings, int currentLevel, UpdateType& updateType) {
    const auto& forced = settings.forceUpdate.data;
    const auto& optional = settings.availableUpdate.data;
    updateType = UpdateType::None;
    // A server that says nothing of forced updates asks for no other one either.
    if (!forced && !settings.forceUpdate.nextUpdateAt) return false;
    if (forced && forced->active) {
        updateType = UpdateType::Forced;
        return currentLevel >= forced->unlockLevel;
    }
    if (optional && optional->active) {
        updateType = UpdateType::Optional;
        return currentLevel >= optional->unlockLevel;
    }
    return false;
}

}  // namespace vantrel
