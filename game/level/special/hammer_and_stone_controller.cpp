#include "game/level/special/hammer_and_stone_controller.h"

#include "game/level/special/ftue_feature.h"
#include "game/level/special/special_rules.h"
#include "game/level/special/stone_tile_view.h"

namespace vantrel {

namespace {

constexpr float SmashTime = 0.3f, BounceTime = 0.25f;

}  // namespace

HammerAndStoneController::HammerAndStoneController(const PlayedBoard& field) : TileFamily(field) {
    Listen(_field.rack.OnItemsMatched, [this](TileItemView& matched) {
        if (matched.Data()->SpecialTileType != SpecialTileType::Hammer || _stoneTiles.empty()) return;
        const Ref<SceneObject> stone = _stoneTiles.back();
        _stoneTiles.pop_back();
        if (!stone) return;
        _field.rack.Rules().UnlockSlot();
        stone->Get<StoneTileView>()->OnClick = {};  // there is nothing left to do about it
        PlayHammerAnimation(matched, stone->WorldPosition(), [this, stone] {
            if (!stone) return;
            Vibrate(VibrationTarget::HammerBreakStone);
            PlaySound("sfx_stone");
            for (auto* part : stone->GetAllBelow<SpriteRenderer>()) Animations().Fade(*part, 0, SmashTime);
            Animations().Scale(*stone, 1.5f, SmashTime)->OnComplete([stone, work = Work()] {
                if (stone) stone->Destroy();
            });
        });
    });
}

/// They fall together with the board's tiles.
void HammerAndStoneController::Prepare() {
    _stoneTiles.clear();
    for (int count = CountStones(Tiles()); count > 0; --count) CreateStoneTile();
}

/// The stone belongs to the board and leaves with it.
void HammerAndStoneController::CreateStoneTile() {
    SceneObject* stone = CreateOnBoard("StoneTileView");
    if (!stone) return;
    const Vec3 place = MatchController::GetTilePosition(Rack::MaxMatchingSlots - 1 - _stoneTiles.size());
    _stoneTiles.push_back(*stone);
    _field.rack.Rules().LockSlot();
    stone->Get<StoneTileView>()->OnClick = [&guide = Feature<FTUEFeature>(), stone] {
        guide.ShowSpecialTileTooltip(*stone, SpecialTileType::Stone);
    };
    _field.board.LetFall(*stone, _field.rack.Object().ToWorld(place.XY()), [stone, &tweens = Animations()] {
        PlaySound("sfx_tile_rack");
        tweens.PunchScale(*stone, {0.1f, -0.14f}, BounceTime, 2);
    });
}

}  // namespace vantrel
