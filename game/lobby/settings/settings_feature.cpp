#include "game/lobby/settings/settings_feature.h"

#include "engine/device/device.h"
#include "engine/storage/preferences.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/client_config.h"
#include "framework/overlays/toaster_service.h"
#include "framework/overlays/tooltip_service.h"
#include "framework/platform/device_service.h"
#include "framework/platform/sound_service.h"
#include "framework/platform/vibrate_service.h"
#include "framework/popups/popup_service.h"
#include "framework/states/fsm.h"
#include "framework/ui/localized_text.h"
#include "game/ground/states/state_ids.h"
#include "game/player/login/login_service.h"

namespace vantrel {

static constexpr std::string_view ENABLE_DRIVEBY = "enable_driveby";

void SettingsFeature::ShowSettingsPopup() {
    if (_popup && _popup->Intention() != PopupIntention::Close) return;
    _popup =
        GetService<PopupService>()->ShowNew<SettingsPopupController>(PopupDisplayMode::OnTopShowPrevious);
}

void SettingsFeature::TryCloseSettingsPopup() {
    if (_popup) GetService<PopupService>()->Close(_popup->Id());
}

void SettingsFeature::BackToLobby() {
    auto* states = GetService<ClientFSM>();
    if (!states->IsIn(StateId::Gameplay)) return TryCloseSettingsPopup();
    states->PerformTransition(StateTransitionId::ToLobby);
}

bool SettingsFeature::IsWinnersDriveByOn() const { return _preferences.GetInt(ENABLE_DRIVEBY) != 0; }

void SettingsFeature::OnDriveByClick(bool isOn) {
    _preferences.SetInt(ENABLE_DRIVEBY, isOn ? 1 : 0);
    _preferences.Save();
}

std::string SettingsFeature::VersionText() const {
    return "Version: " + GetService<DeviceService>()->GetDevice().ApplicationVersion() + "-" +
           std::to_string(Configs()->ClientConfig().BuildID) + "-" +
           std::to_string(GetService<AssetBundlesService>()->BundleManifestBuildId());
}

std::string SettingsFeature::UserId() const {
    return GetService<LoginService>()->TryGetSavedUserId().value_or("");
}

void SettingsPopupController::OnViewLoaded() {
    const auto* feature = GetFeature<SettingsFeature>();
    auto* sound = GetService<SoundService>();
    auto* vibration = GetService<VibrateService>();
    SettingsView& view = *View();
    view._sound->SetIsOn(sound->GetAudioSwitchSettings().IsSoundOn);
    view._music->SetIsOn(sound->GetAudioSwitchSettings().IsMusicOn);
    view._vibrate->SetIsOn(vibration->IsVibrateOn());
    auto* toasters = GetService<ToasterService>();
    view._notificationsMobile->SetIsOn(toasters->EnableNotification());
    Listen(view._notificationsMobile->OnValueChanged,
           [toasters](bool isOn) { toasters->SetEnableNotification(isOn); });
    view._userId->SetText(feature->UserId());
    view._appVersion->SetText(feature->VersionText());
    const auto* login = GetService<LoginService>();
    view._offlineText->SetActive(login->IsOffline());
    view._logout->Object().SetActive(login->IsFacebookLogin());
    view._loginFacebook->Object().SetActive(!login->IsFacebookLogin());
    Listen(view._sound->OnValueChanged, [sound](bool isOn) { sound->SetSoundEnabled(isOn); });
    Listen(view._music->OnValueChanged, [sound](bool isOn) { sound->SetMusicEnabled(isOn); });
    Listen(view._vibrate->OnValueChanged, [vibration](bool isOn) { vibration->SetVibrateEnabled(isOn); });
    Listen(view.copyBtn, [this, feature] {
        View()->Engine().device->SetClipboard(feature->UserId());
        GetService<TooltipService>()->ShowTooltip(Localized("Copied"), View()->copyBtn->Object());
    });
    Listen(view._contactSupport, [this] { GetFeature<SettingsFeature>()->OnSupportWanted.Raise(); });
}

}  // namespace vantrel
