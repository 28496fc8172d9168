#pragma once

#include "framework/controllers/sub_controller.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "game/level/levels/level_data.h"

namespace vantrel {

/// The button that opens the menu, in the lobby and in a level.
class HamburgerButtonView : public BaseView {
public:
    Ref<ExtendedButton> _menuButton;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(HamburgerButtonView, (BaseView), (_menuButton), (), ())
};

class HamburgerButtonController : public SubController<HamburgerButtonView> {
protected:
    void OnViewLoaded() override;
};

class HamburgerMenuView : public BasePopupView {
public:
    Ref<ExtendedButton> _homeBtn, _restartBtn, _scenePopupButton, _selectLangBtn, _settingsPopupButton;

    BOOST_DESCRIBE_CLASS(HamburgerMenuView, (BasePopupView),
                         (_homeBtn, _restartBtn, _scenePopupButton, _selectLangBtn, _settingsPopupButton), (),
                         ())
};

/// The menu that slides in from the side: the ways out of a level, the gardens, the language and the
/// settings.
class HamburgerMenuController : public BasePopupController<HamburgerMenuView> {
public:
    HamburgerMenuController() { DefaultAssetName = "HamburgerMenu"; }

protected:
    void OnViewLoaded() override;
};

/// The ways out of a level that the menu offers.
struct MenuExits {
    bool home = false, restart = false;
};
/// The ways out of this level. Beginners stay in theirs, and what can be played only once is not begun anew.
MenuExits ExitsOf(bool isInLevel, int level, GameType gameType);

}  // namespace vantrel
