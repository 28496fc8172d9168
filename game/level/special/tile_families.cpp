#include "game/level/special/tile_families.h"

#include "game/level/play/gameplay_feature.h"
#include "game/level/special/barrier_and_bomb_controller.h"
#include "game/level/special/carrier_controller.h"
#include "game/level/special/chain_controller.h"
#include "game/level/special/clover_controller.h"
#include "game/level/special/connected_controller.h"
#include "game/level/special/curtains_controller.h"
#include "game/level/special/deadlock_controller.h"
#include "game/level/special/fire_and_ice_controller.h"
#include "game/level/special/flipped_controller.h"
#include "game/level/special/ftue_feature.h"
#include "game/level/special/gift_controller.h"
#include "game/level/special/glass_controller.h"
#include "game/level/special/goody_bag_controller.h"
#include "game/level/special/hammer_and_stone_controller.h"
#include "game/level/special/joker_controller.h"
#include "game/level/special/jumping_controller.h"
#include "game/level/special/lock_and_key_controller.h"
#include "game/level/special/magic_box_controller.h"
#include "game/level/special/puzzle_controller.h"
#include "game/level/special/special_rules.h"
#include "game/level/special/switching_controller.h"
#include "game/level/special/ticker_block_controller.h"
#include "game/level/special/ticking_bomb_controller.h"
#include "game/level/special/time_controller.h"
#include "game/level/special/water_controller.h"
#include "game/level/special/yin_yang_controller.h"

namespace vantrel {

namespace {

/// Has a new kind introduced when an ordinary level begins, and answers touches that can't take a tile.
class TileGuide : public TileFamily {
public:
    using TileFamily::TileFamily;

    void Initialize() override {
        if (_field.board.CurrentIndex() == 0) Feature<FTUEFeature>().IntroduceNewKind(Tiles());
    }
    bool OnTap(TileItemView& tile) override {
        if (CanBeTaken(*tile.Data())) return false;
        Feature<FTUEFeature>().ShowSpecialTileTooltip(tile.Object(), KindsOf(*tile.Data()).front());
        return true;
    }
};

}  // namespace

void TileFamiliesFeature::Initialize() { GetFeature<GameplayFeature>()->MakeSpecialTiles = MakeTileFamilies; }

SpecialTilesList TileFamiliesFeature::MakeTileFamilies(const PlayedBoard& field) {
    SpecialTilesList families;
    families.push_back(std::make_unique<FlippedController>(field));
    auto clovers = std::make_unique<CloverController>(field);
    families.push_back(std::make_unique<JokerController>(field, *clovers));
    families.push_back(std::move(clovers));
    families.push_back(std::make_unique<ChainController>(field));
    families.push_back(std::make_unique<FireAndIceController>(field));
    families.push_back(std::make_unique<LockAndKeyController>(field));
    families.push_back(std::make_unique<CurtainsController>(field));
    families.push_back(std::make_unique<BarrierAndBombController>(field));
    families.push_back(std::make_unique<HammerAndStoneController>(field));
    families.push_back(std::make_unique<WaterController>(field));
    families.push_back(std::make_unique<JumpingController>(field));
    families.push_back(std::make_unique<TickingBombController>(field));
    families.push_back(std::make_unique<TickerBlockController>(field));
    families.push_back(std::make_unique<CarrierController>(field));
    families.push_back(std::make_unique<SwitchingController>(field));
    families.push_back(std::make_unique<GlassController>(field));
    families.push_back(std::make_unique<TimeController>(field));
    auto bags = std::make_unique<GoodyBagController>(field);
    families.push_back(std::make_unique<ConnectedController>(field, *bags));
    families.push_back(std::move(bags));
    families.push_back(std::make_unique<MagicBoxController>(field));
    // These have something to show before play begins, in this order: first what is new, then where things
    // lie.
    families.push_back(std::make_unique<TileGuide>(field));
    families.push_back(std::make_unique<GiftController>(field));
    families.push_back(std::make_unique<PuzzleController>(field));
    families.push_back(std::make_unique<YinYangController>(field));
    families.push_back(std::make_unique<DeadlockController>(field));
    return families;
}

}  // namespace vantrel
