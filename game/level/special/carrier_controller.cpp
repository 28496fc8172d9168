#include "game/level/special/carrier_controller.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/contains.h"
#include "engine/input/input.h"
#include "game/level/special/conveyor_tile_view.h"
#include "game/level/special/move_rules.h"

namespace vantrel {

void CarrierController::Initialize() {
    _carriers.clear();
    for (const TilePtr& tile : Tiles().Tiles()) {
        if (!tile->CarriedTiles.empty()) _carriers.push_back({tile, tile->CarriedTiles});
    }
    _changes = Tiles().OnRecalculatedExposedTiles.Add([this] {
        for (Carrier& carrier : _carriers) {
            if (carrier.tile->CarriedTiles != carrier.shown) RepositionTiles(carrier);
        }
        std::erase_if(_carriers, [](const Carrier& carrier) { return carrier.shown.empty(); });
    });
}

void CarrierController::OnTaken(const Move&) {
    if (_carriers.empty()) return;
    std::vector<Vec2i> settling;
    for (const Carrier& carrier : _carriers) {
        if (carrier.restTime > _field.board.Engine().clock->Time())
            settling.push_back(carrier.tile->Position);
    }
    ProcessEscalators(Tiles(), settling);
}

/// Covers the place of the finger for a moment: the second of two quick taps is not meant for the tile that a
/// belt has just brought there. The tiles around it can be taken.
void CarrierController::CoverFinger() {
    constexpr Vec2 size{0.7f, 0.7f};
    const Input& input = *_field.board.Engine().input;
    if (!input.HasAnyInputBegan()) return;  // the tile has left by itself
    SceneObject& cover = _field.board.GetScene().Create("finger", &_field.board.CurrentContainer());
    cover.SetWorldPosition({input.PointerPosition().x, input.PointerPosition().y, 0});
    cover.Add<SortingGroup>().SetSorting(SortingLayer::Default, StrikeOrder);
    cover.Add<TouchArea>().SetSize(size);
    cover.Destroy(Input::DebounceTime);
}

void CarrierController::RepositionTiles(Carrier& carrier) {
    TileItemView& view = ViewOf(carrier.tile);
    const std::vector<int> before = std::exchange(carrier.shown, carrier.tile->CarriedTiles);
    const std::vector<int>& now = carrier.shown;
    if (now.empty()) return PlayDestroyAnimation(view);
    SceneObject* look = view.GetTileEffect(carrier.tile->SpecialTileType);
    const auto& motion = MotionOf<CarrierTileView>(look);
    const bool hasTurned = now.size() == before.size();
    if (!hasTurned) carrier.restTime = view.Engine().clock->Time() + double{motion._settleTime};
    for (const TilePtr& tile : Tiles().Tiles()) {
        if (!tile->IsMember() || !Contains(now, tile->Id)) continue;
        TileItemView& carried = ViewOf(tile);
        carried.ShowState();
        carried.HoldStill();
        if (tile->IsEscalatorTile && tile->Id == now.back()) KeepFromTouch(carried, motion._settleTime);
        if (hasTurned && tile->Id == now.front() && now.size() > 1) {
            SlideUnder(carried, MotionOf<EscalatorTileView>(look));
        } else {
            Animations()
                .MoveLocal(carried.Object(), carried.CalculatePositionOnGrid(),
                           tile->IsEscalatorTile && !hasTurned ? motion._settleTime : motion._moveTime)
                ->SetEase(motion._moveEasing);
        }
    }
    if (!look) return;
    if (auto* belt = look->Get<ConveyorTileView>()) {
        // Behind the last one nothing moves up.
        if (!std::equal(now.begin(), now.end(), before.begin())) {
            belt->Run();
            CoverFinger();
        }
        PlaySound("sfx_belt");
    } else if (SceneObject* cog = look->Find("cog")) {
        Animations()
            .RotateBy(*cog, 180, motion._moveTime)
            ->SetEase(MotionOf<EscalatorTileView>(look)._cogEasing);
        look->GetBelow<ParticleSystem>()->Play();
        Vibrate(VibrationTarget::EscalatorMove);
        PlaySound("sfx_escalator");
    }
}

/// The carrier's tile slides out at the top, and in again from below.
void CarrierController::SlideUnder(TileItemView& tile, const EscalatorTileView& escalator) {
    const float half = escalator._moveTime / 2;
    const Vec2 top = escalator._animationTopPosition, bottom = escalator._animationBottomPosition;
    SceneObject& object = tile.Object();
    // Until it is out, the next one lies under it.
    object.Get<SortingGroup>()->SetSorting(SortingLayer::Default,
                                           DrawOrderOf(*tile.Data()) + tile.Data()->StackSize);
    Animations()
        .MoveLocal(object, object.LocalPosition() + Vec3{top.x, top.y, 0}, half)
        ->SetEase(Ease::InSine)
        ->OnComplete(Later(tile, [this, half, bottom](TileItemView& below) {
            below.ShowState();
            const Vec3 place = below.CalculatePositionOnGrid();
            below.Object().SetLocalPosition(place + Vec3{bottom.x, bottom.y, 0});
            Animations().MoveLocal(below.Object(), place, half)->SetEase(Ease::OutSine);
        }));
}

void CarrierController::PlayDestroyAnimation(TileItemView& carrier) {
    Vibrate(VibrationTarget::EscalatorDestroyStart);
    PlaySound("sfx_carrier_out");
    SceneObject& object = carrier.Object();
    _field.rack.Effects().Play("land", object.WorldPosition());
    SceneObject* look = carrier.GetTileEffect(carrier.Data()->SpecialTileType);
    const auto& motion = MotionOf<CarrierTileView>(look);
    if (SceneObject* cog = look ? look->Find("cog") : nullptr) {
        cog->SetParent(&_field.board.CurrentContainer());
        const auto& escalator = MotionOf<EscalatorTileView>(look);
        Animations()
            .MoveLocalY(*cog, escalator._cogDestroyHeight, escalator._cogDestroyTime)
            ->SetEase(escalator._cogDestroyEasing)
            ->OnComplete([cog] { cog->Destroy(); });
    }
    const bool isRow = carrier.Data()->TileSize.x > carrier.Data()->TileSize.y;
    Animations()
        .Scale(object, isRow ? Vec2{0, 1} : Vec2{1, 0}, motion._frameDestroyTime)
        ->SetEase(motion._frameDestroyEasing)
        ->OnComplete([&object] {
            Vibrate(VibrationTarget::EscalatorDestroyEnd);
            object.SetActive(false);
        });
}

}  // namespace vantrel
