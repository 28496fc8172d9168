#include "game/level/wing.h"

#include "framework/client/parts.h"
#include "game/level/play/board_view.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/play/gameplay_view.h"
#include "game/level/play/match_controller.h"
#include "game/level/play/one_shot_animation_view.h"
#include "game/level/play/power_up_button_view.h"
#include "game/level/play/power_up_hint_view.h"
#include "game/level/play/power_up_popups.h"
#include "game/level/play/skip_button_view.h"
#include "game/level/play/tile_item_view.h"
#include "game/level/play/time_booster_button.h"

namespace vantrel {

void OpenPlay(Parts& parts) {
    parts.AddFeature<GameplayFeature>(11);
    parts.AddFeature<PowerUpsFeature>(32);
    parts.AddComponents<TileItemView, BoardView, MatchController, OneShotAnimationView, EffectsView,
                        PowerUpButtonView, PowerUpHintTooltipView, TimeBoosterButtonView, UnlockPowerUpView,
                        BuyPowerUpView, SkipButtonView, GameplayView>();
}

}  // namespace vantrel
