/*
 * Registers the view components of the special tiles, the gifts and the popup that explains new
 * mechanics.
 */
#include "game/special/components.h"

#include "game/special/conveyor_tile_view.h"
#include "game/special/curtains_tile_view.h"
#include "game/special/ftue_feature.h"
#include "game/special/gift_controller.h"
#include "game/special/gift_popups.h"
#include "game/special/rope_view.h"
#include "game/special/yin_yang_collect_view.h"

namespace vantrel {

// Appends to the caller's list and keeps what is in it. The pointers refer to the descriptions
// that ClassOf returns, not to copies.
void AddSpecialTilesComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(),
                   {&ClassOf<UnlockNewMechanicsView>(), &ClassOf<CurtainsTileView>(),
                    &ClassOf<ConveyorTileView>(), &ClassOf<RopeView>(), &ClassOf<YinYangCollectView>(),

                    &ClassOf<GiftProgressView>(), &ClassOf<GiftTileClaimPopupView>(),
                    &ClassOf<GiftTileRefillPopupView>()});
}

}  // namespace vantrel
