#include "game/level/wing.h"

#include "framework/client/parts.h"
#include "game/level/special/conveyor_tile_view.h"
#include "game/level/special/curtains_tile_view.h"
#include "game/level/special/fire_shooter_view.h"
#include "game/level/special/flipped_tile_view.h"
#include "game/level/special/ftue_feature.h"
#include "game/level/special/gift_controller.h"
#include "game/level/special/gift_popups.h"
#include "game/level/special/gift_tile_view.h"
#include "game/level/special/gift_tiles_feature.h"
#include "game/level/special/goody_bag_tile_view.h"
#include "game/level/special/hammer_tile_view.h"
#include "game/level/special/jumping_tile_view.h"
#include "game/level/special/magic_box_tile_view.h"
#include "game/level/special/puzzle_tile_view.h"
#include "game/level/special/rope_view.h"
#include "game/level/special/stone_tile_view.h"
#include "game/level/special/switching_tile_view.h"
#include "game/level/special/ticker_block_clock_tile.h"
#include "game/level/special/ticking_bomb_tile_effect.h"
#include "game/level/special/tile_families.h"
#include "game/level/special/water_drop_view.h"
#include "game/level/special/yin_yang_collect_view.h"

namespace vantrel {

void OpenSpecialTiles(Parts& parts) {
    parts.AddFeature<FTUEFeature>(17);
    parts.AddFeature<GiftTilesFeature>(17);
    parts.AddFeature<TileFamiliesFeature>();
    parts.AddComponents<UnlockNewMechanicsView, CurtainsTileView, ConveyorTileView, EscalatorTileView,
                        FireShooterView, FlippedTileView, HammerTileView, JumpingTileView, WaterDropView,
                        RopeView, StoneTileView, YinYangCollectView, GiftProgressView, GiftTileView,
                        GiftTileClaimPopupView, GiftTileRefillPopupView, GoodyBagTileView, MagicBoxTileView,
                        TickerBlockClockTile, SwitchingTileView, TickingBombTileEffect, PuzzleTileView>();
}

}  // namespace vantrel
