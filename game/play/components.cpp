#include "game/play/components.h"

#include "game/play/gameplay_view.h"
#include "game/play/power_up_button_view.h"
#include "game/play/power_ups_feature.h"
#include "game/play/time_booster_button.h"

namespace vantrel {

void AddPlayComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(
        classes.end(),
        {&ClassOf<TileItemView>(), &ClassOf<BoardView>(), &ClassOf<MatchController>(),
         &ClassOf<OneShotEffect>(), &ClassOf<PowerUpButtonView>(), &ClassOf<PowerUpHintTooltipView>(),
         &ClassOf<TimeBoosterButtonView>(), &ClassOf<UnlockPowerUpPopupView>(), &ClassOf<GameplayView>()});
}

}  // namespace vantrel
