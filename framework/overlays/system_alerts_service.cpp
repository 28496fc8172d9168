#include "framework/overlays/system_alerts_service.h"

#include <algorithm>

#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "framework/controllers/controller_factory.h"
#include "framework/net/connection_service_interface.h"
#include "framework/overlays/ui_blocker.h"

namespace vantrel {

void SystemAlertController::OnViewLoaded() {
    View()->Object().KeepAcrossScenes();
    Debounce();
    const Canvas& canvas = *View()->Object().Get<Canvas>();
    _uiBlocker = UiBlockerController::CreateUiBlocker(*Factory(), canvas.Layer(), canvas.Order(), false,
                                                      "UI Blocker of SystemAlertController");
    if (!_alert.Title.empty()) View()->_title->Translate(_alert.Title);
    if (!_alert.Message.empty()) View()->_message->Translate(_alert.Message);
    if (!_alert.ButtonText.empty()) View()->_buttonText->Translate(_alert.ButtonText);
    Listen(View()->_closeButton, [this] { Dispose(); });
    if (auto* back = GetService<BackHandleService>()) back->Register(*this, BackHandlePriority::API);
}

BackHandleResult SystemAlertController::OnBackButtonPressed() {
    if (_isThere) Dispose();
    return BackHandleResult::Handled;
}

/// It comes without being asked for, and who is just tapping there would close it unread. And the second of
/// two quick taps on its button is not meant for what lies behind it.
void SystemAlertController::Debounce() {
    const Scene& scene = Factory()->GetScene();
    if (Input* input = scene.Engine().input) input->Debounce(scene);
}

void SystemAlertController::OnChildrenDisposed() {
    Debounce();
    if (auto* back = GetService<BackHandleService>()) back->Unregister(*this);
    if (const auto blocker = std::exchange(_uiBlocker, nullptr)) {
        blocker->Dispose();
        blocker->DeleteAfterFrame(blocker);
    }
    Report(std::exchange(_onClose, {}), Result());
}

void SystemAlertsService::ShowAlertMessage(AlertInfo alert, Done onCloseButtonClicked) {
    auto* factory = GetService<ControllerFactory>();
    if (!factory) return Report(onCloseButtonClicked, Result::Failure("alerts can't be shown any more"));
    if (alert.Title.empty() && alert.Message.empty()) alert = Config().GenericError;
    auto* view = factory->CreateView<SystemAlertView>(
        alert.ResourceName.empty() ? Config().ResourceRelativePath : alert.ResourceName);
    if (!view) return Report(onCloseButtonClicked, Result::Failure("there is no alert to show"));
    std::erase_if(_alerts, [](const auto& shown) {
        if (shown->IsDisposed()) shown->DeleteAfterFrame(shown);
        return shown->IsDisposed();
    });
    _alerts.push_back(
        factory->Create<SystemAlertController>(std::move(alert), std::move(onCloseButtonClicked)));
    _alerts.back()->Initialize(*view, true);
}

void SystemAlertsService::ShowSmartAlertMessage(AlertInfo alert, Done onCloseButtonClicked) {
    auto* connection = Services() ? Services()->Find<IConnectionService>() : nullptr;
    if (!connection) return ShowAlertMessage(std::move(alert), std::move(onCloseButtonClicked));
    const auto show = [this, alert, onCloseButtonClicked](const ResultOf<ConnectionStatus>& status) {
        if (status.Data == ConnectionStatus::Connected) return ShowAlertMessage(alert, onCloseButtonClicked);
        if (status.Data == ConnectionStatus::NoSocketConnection)
            return ShowSocketDisconnectionAlert(onCloseButtonClicked);
        ShowInternetDisconnectionAlert(onCloseButtonClicked);
    };
    connection->CheckConnection(show, false);
}

void SystemAlertsService::ShowInternetDisconnectionAlert(Done onCloseButtonClicked) {
    ShowAlertMessage(Config().InternetDisconnection, std::move(onCloseButtonClicked));
}

void SystemAlertsService::ShowSocketDisconnectionAlert(Done onCloseButtonClicked) {
    ShowAlertMessage(Config().SocketDisconnection, std::move(onCloseButtonClicked));
}

void SystemAlertsService::Dispose() {
    for (const auto& alert : std::exchange(_alerts, {})) alert->Dispose();
    BaseService::Dispose();
}

}  // namespace vantrel
