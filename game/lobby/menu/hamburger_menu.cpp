#include "game/lobby/menu/hamburger_menu.h"

#include "framework/popups/popup_service.h"
#include "framework/states/fsm.h"
#include "game/ground/language/localization_feature.h"
#include "game/ground/states/state_ids.h"
#include "game/level/outcome/give_up_feature.h"
#include "game/level/play/gameplay_feature.h"
#include "game/lobby/collection/scene_popup.h"
#include "game/lobby/onboarding/lobby_hints_feature.h"
#include "game/lobby/settings/settings_feature.h"

namespace vantrel {

MenuExits ExitsOf(bool isInLevel, int level, GameType gameType) {
    constexpr int lastLevelOfBeginners = 2;
    const bool canLeave = isInLevel && level > lastLevelOfBeginners;
    return {canLeave, canLeave && (gameType == GameType::Default || gameType == GameType::ZenZone)};
}

BaseController* HamburgerButtonView::CreateController(BaseController& parent) {
    return &parent.CreateOver<HamburgerButtonController>(*this);
}

void HamburgerButtonController::OnViewLoaded() {
    Listen(View()->_menuButton, [this] {
        GetService<PopupService>()->ShowNew<HamburgerMenuController>(PopupDisplayMode::Regular);
    });
}

void HamburgerMenuController::OnViewLoaded() {
    HamburgerMenuView& view = *View();
    const auto* gameplay = GetFeature<GameplayFeature>();
    const bool isInLevel = GetService<ClientFSM>()->IsIn(StateId::Gameplay);
    const MenuExits exits = ExitsOf(isInLevel, gameplay->CurrentLevel(), gameplay->CurrentGameType());
    view._homeBtn->Object().SetActive(exits.home);
    view._restartBtn->Object().SetActive(exits.restart);

    // What is chosen waits until the menu has gone; only the settings lie over it.
    const auto closeFor = [this](ExtendedButton& button, std::function<void()> next) {
        Listen(&button, [this, next] {
            Closed = next;
            View()->Close();
        });
    };
    auto* giveUp = GetFeature<GiveUpFeature>();
    closeFor(*view._homeBtn, [giveUp] { giveUp->ShowLeavePopup(); });
    closeFor(*view._restartBtn, [giveUp] { giveUp->ShowRestartPopup(); });
    closeFor(*view._scenePopupButton,
             [popups = GetService<PopupService>(), hints = GetFeature<LobbyHintsFeature>()] {
                 hints->CollectionSeen();
                 popups->ShowNew<ScenePopupController>(PopupDisplayMode::Regular);
             });
    closeFor(*view._selectLangBtn,
             [language = GetFeature<LocalizationFeature>()] { language->ShowLocalizationPopup(); });
    Listen(view._settingsPopupButton, [this] { GetFeature<SettingsFeature>()->ShowSettingsPopup(); });
}

}  // namespace vantrel
