#include "game/level/special/components.h"

#include "game/level/special/conveyor_tile_view.h"
#include "game/level/special/curtains_tile_view.h"
#include "game/level/special/ftue_feature.h"
#include "game/level/special/gift_controller.h"
#include "game/level/special/gift_popups.h"
#include "game/level/special/rope_view.h"
#include "game/level/special/yin_yang_collect_view.h"

namespace vantrel {

void AddSpecialTilesComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(),
                   {&ClassOf<UnlockNewMechanicsView>(), &ClassOf<CurtainsTileView>(),
                    &ClassOf<ConveyorTileView>(), &ClassOf<RopeView>(), &ClassOf<YinYangCollectView>(),

                    &ClassOf<GiftProgressView>(), &ClassOf<GiftTileClaimPopupView>(),
                    &ClassOf<GiftTileRefillPopupView>()});
}

}  // namespace vantrel
