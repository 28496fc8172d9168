#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/controllers/base_view_controller.h"
#include "framework/core/base_service.h"
#include "framework/platform/back_handle_service.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"

namespace vantrel {

class UiBlockerController;

struct AlertInfo {
    std::string Title, Message, ButtonText;  ///< keys of texts; an empty one keeps the view's own
    std::string ResourceName;                ///< the view file, unless it is the usual one
};
BOOST_DESCRIBE_STRUCT(AlertInfo, (), (Title, Message, ButtonText, ResourceName))

struct SystemAlertConfig : BaseCommonServiceConfig {
    std::string ResourceRelativePath = "DefaultSystemAlert";
    AlertInfo InternetDisconnection, SocketDisconnection, GenericError;
};
BOOST_DESCRIBE_STRUCT(SystemAlertConfig, (BaseCommonServiceConfig),
                      (ResourceRelativePath, InternetDisconnection, SocketDisconnection, GenericError))

class SystemAlertView : public BaseView {
public:
    Ref<ExtendedText> _title, _message, _buttonText;
    Ref<ExtendedButton> _closeButton;

    BOOST_DESCRIBE_CLASS(SystemAlertView, (BaseView), (_title, _message, _buttonText, _closeButton), (), ())
};

class SystemAlertController : public BaseViewController<SystemAlertView>, public IBackHandleFeatureListener {
public:
    SystemAlertController(AlertInfo alert, Done onClose)
        : _alert(std::move(alert)), _onClose(std::move(onClose)) {}

    /// Answers the alert, as its button does, unless it has yet to be seen; nothing behind it gets the key.
    BackHandleResult OnBackButtonPressed() override;

protected:
    void OnViewLoaded() override;
    void OnChildrenDisposed() override;
    void InitializeAutoInTransition() override { In(); }
    void OnInTransitionComplete() override { _isThere = true; }

private:
    void Debounce();

    AlertInfo _alert;
    Done _onClose;
    std::shared_ptr<UiBlockerController> _uiBlocker;
    bool _isThere = false;  ///< no longer on its way
};

/// Tells the player at once, above everything, what they must know. The callback comes once, when the button
/// is pressed or the game ends.
class SystemAlertsService : public ConfiguredService<SystemAlertConfig> {
public:
    /// Shows an alert. One without a text says that something went wrong.
    void ShowAlertMessage(AlertInfo alert, Done onCloseButtonClicked = {});
    /// Shows an alert, or says instead that there is no network, or no way to the server, when that is so.
    void ShowSmartAlertMessage(AlertInfo alert, Done onCloseButtonClicked = {});
    void ShowGenericAlert(Done onCloseButtonClicked = {}) {
        ShowSmartAlertMessage({}, std::move(onCloseButtonClicked));
    }
    void ShowInternetDisconnectionAlert(Done onCloseButtonClicked = {});
    void ShowSocketDisconnectionAlert(Done onCloseButtonClicked = {});

    void Dispose() override;

private:
    std::vector<std::shared_ptr<SystemAlertController>> _alerts;
};

}  // namespace vantrel
