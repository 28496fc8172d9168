#pragma once

#include "engine/base/ref.h"
#include "framework/core/feature_resolver.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/toggle_switch.h"

namespace vantrel {

class Preferences;

/// Opens the settings, and knows what the support asks for: the version and the player's id.
class SettingsFeature : public BaseFeature {
public:
    explicit SettingsFeature(Preferences& preferences) : _preferences(preferences) {}

    /// Raised when the player wants to write to those who make the game.
    Event<> OnSupportWanted;

    void ShowSettingsPopup();
    void TryCloseSettingsPopup();
    /// Leads out of a level. Players in the lobby see it without the settings.
    void BackToLobby();

    /// Whether news of winners may drive by. The settings have no switch for it yet.
    bool IsWinnersDriveByOn() const;
    void OnDriveByClick(bool isOn);

    std::string VersionText() const;
    /// The player's id, empty before the first sign-in.
    std::string UserId() const;

private:
    Preferences& _preferences;
    Ref<PopupControllerCore> _popup;
};

class SettingsView : public BasePopupView {
public:
    Ref<ToggleSwitch> _sound, _music, _vibrate, _notificationsMobile;
    Ref<Label> _userId, _appVersion;
    Ref<SceneObject> _offlineText;  ///< the server has not answered in this run
    Ref<ExtendedButton> copyBtn, _contactSupport;
    Ref<ExtendedButton> _logout, _loginFacebook;  ///< one of them, by how the player has signed in

    BOOST_DESCRIBE_CLASS(SettingsView, (BasePopupView),
                         (_sound, _music, _vibrate, _notificationsMobile, _userId, _appVersion, _offlineText,
                          copyBtn, _contactSupport, _logout, _loginFacebook),
                         (), ())
};

class SettingsPopupController : public BasePopupController<SettingsView> {
public:
    SettingsPopupController() { DefaultAssetName = "SettingsPopup"; }

protected:
    void OnViewLoaded() override;
};

}  // namespace vantrel
