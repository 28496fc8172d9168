#pragma once

#include "framework/ui/base_view.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "framework/ui/timer_text_label.h"
#include "game/level/play/board_view.h"
#include "game/level/play/match_controller.h"
#include "game/level/play/power_up_hint_view.h"

namespace vantrel {

/// Everything that a level shows: the board, the rack and what lies around them.
class GameplayView : public BaseView {
public:
    Ref<BoardView> _board;
    Ref<MatchController> _rack;
    Ref<ExtendedText> _levelTitle;
    Ref<SceneObject> _clickBlocker;  ///< takes all touches until the level has started
    Ref<SceneObject> _hardSign;
    Ref<SceneObject> _powerUpsGroup;
    Ref<SceneObject> _timeBoostersGroup;  ///< in their place, where time is short
    Ref<PowerUpHintTooltipView> _powerUpHint;
    Ref<TimerTextLabel> _countdown;  ///< of levels that must be won in time
    Ref<SceneObject> _tutorial, _tutorialHand;
    Ref<CanvasGroup> _interface;

    /// A dot for each board, when there are several.
    void ShowDots(size_t count, size_t current);

private:
    Ref<SceneObject> _dotTemplate;
    std::vector<Ref<SceneObject>> _dots;

    BOOST_DESCRIBE_CLASS(GameplayView, (BaseView),
                         (_board, _rack, _levelTitle, _clickBlocker, _hardSign, _powerUpsGroup,
                          _timeBoostersGroup, _powerUpHint, _countdown, _tutorial, _tutorialHand, _interface),
                         (), (_dotTemplate))
};

}  // namespace vantrel
