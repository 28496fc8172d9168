#include "game/level/play/components.h"

#include "game/level/play/gameplay_view.h"
#include "game/level/play/power_up_button_view.h"
#include "game/level/play/power_ups_feature.h"
#include "game/level/play/time_booster_button.h"

namespace vantrel {

void AddPlayComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(
        classes.end(),
        {&ClassOf<TileItemView>(), &ClassOf<BoardView>(), &ClassOf<MatchController>(),
         &ClassOf<OneShotEffect>(), &ClassOf<PowerUpButtonView>(), &ClassOf<PowerUpHintTooltipView>(),
         &ClassOf<TimeBoosterButtonView>(), &ClassOf<UnlockPowerUpPopupView>(), &ClassOf<GameplayView>()});
}

}  // namespace vantrel
