#include "game/outcome/components.h"

#include "game/outcome/game_over_feature.h"
#include "game/outcome/level_complete_feature.h"

namespace vantrel {

void AddOutcomeComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(), {&ClassOf<CurrencyChipView>(), &ClassOf<EndGameSummaryView>(), &ClassOf<GameOverView>(),
                                   &ClassOf<OutOfLivesPopupView>(), &ClassOf<LeaveGameplayPopupView>()});
}

}  // namespace vantrel
