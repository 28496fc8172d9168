#pragma once

#include "framework/ui/base_view.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "game/level/play/board_view.h"
#include "game/level/play/match_controller.h"
#include "game/level/play/power_up_hint_view.h"
#include "game/level/screen/countdown_view.h"
#include "game/level/screen/gameplay_ftue_view.h"
#include "game/level/screen/hard_level_sign.h"
#include "game/level/screen/intro_view.h"
#include "game/level/screen/level_clock_view.h"
#include "game/level/screen/play_look.h"
#include "game/level/screen/sub_level_dots_view.h"
#include "game/level/screen/use_power_up_view.h"

namespace vantrel {

/// Everything that a level shows: the board, the rack and what lies around them.
class GameplayView : public BaseView {
public:
    Ref<BoardView> _boardView;
    Ref<MatchController> _matchController;
    Ref<ExtendedText> _levelTitle;
    Ref<SceneObject> _clickBlocker;  ///< takes all touches until the level has started
    Ref<SceneObject> _menuButton;
    Ref<ExtendedButton> _closeButton;  ///< in its place, where there is nothing but the way out
    Ref<SceneObject> _powerUpsGroup;
    Ref<SceneObject> _timeBoostersGroup;  ///< in their place, where time is short
    Ref<PowerUpHintTooltipView> _powerUpHintTooltipView;
    Ref<UsePowerUpView> _usePowerUpView;
    Ref<LevelClockView> _levelTimer;    ///< of levels that must be won in time
    Ref<CountdownView> _countdownView;  ///< before it
    Ref<IntroView> _intro;
    Ref<GameplayFTUEView> _tutorial;
    Ref<SubLevelDotsView> _subLevelDotsView;
    Ref<CanvasGroup> _canvasGroup;
    float _gameplayFadeInDelay = 0.2f, _gameplayFadeInDuration = 0.35f;

    /// Sets how board, rack and garden look, and what is heard, before the tiles are made.
    void ShowLook(GameType gameType, const std::string& background, bool isHardLevel);
    void UpdateLevelTitle(const std::string& title, int level);
    /// Shows which board is played, counted from 1.
    void UpdateSubLevelTitle(size_t subLevel, size_t totalSubLevels);

private:
    Ref<PlayLooks> _looks;
    Ref<HardLevelSign> _hardSign;

    BOOST_DESCRIBE_CLASS(GameplayView, (BaseView),
                         (_boardView, _matchController, _levelTitle, _clickBlocker, _menuButton, _closeButton,
                          _powerUpsGroup, _timeBoostersGroup, _powerUpHintTooltipView, _usePowerUpView,
                          _levelTimer, _countdownView, _intro, _tutorial, _subLevelDotsView, _canvasGroup,
                          _gameplayFadeInDelay, _gameplayFadeInDuration),
                         (), (_looks, _hardSign))
};

}  // namespace vantrel
