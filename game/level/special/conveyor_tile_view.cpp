#include "game/level/special/conveyor_tile_view.h"

#include <cmath>

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"

namespace vantrel {

namespace {

constexpr float Pitch = 2 * CellSize;

Vec2 DirectionOf(ConveyorMoveDirection direction) {
    switch (direction) {
        case ConveyorMoveDirection::Left:
            return {-1, 0};
        case ConveyorMoveDirection::Up:
            return {0, 1};
        case ConveyorMoveDirection::Down:
            return {0, -1};
        default:
            return {1, 0};
    }
}

}  // namespace

void ConveyorTileView::SetTile(const TilePtr& tile, const IconSource&) {
    const int length = std::max(tile->TileSize.x, tile->TileSize.y) / 2;
    const Vec2 forward = DirectionOf(tile->ConveyorMoveDirection);
    Object().SetLocalRotation(std::atan2(forward.y, forward.x) * 57.29578f);
    // From here on it runs to the right.
    const float half = static_cast<float>(length) * Pitch / 2;
    _conveyorBackground->Parent()->Rect()->SetSize({2 * half, 2});
    for (int i = -1; i < length; ++i) {
        SceneObject& slats = _slats->Copy(_conveyorBackground.Get());
        slats.SetLocalPosition({(static_cast<float>(i) + 0.5f) * Pitch - half, 0, 0});
        slats.SetActive(true);
    }
    for (const float end : {-half, half}) {
        SceneObject& roller = _roller->Copy(&Object());
        roller.SetLocalPosition({end, 0, 0});
        roller.SetActive(true);
    }
}

void ConveyorTileView::Run() {
    Tweens& tweens = *Engine().tweens;
    tweens.KillTarget(*_conveyorBackground);
    _conveyorBackground->SetLocalPosition({});
    tweens.MoveLocalX(*_conveyorBackground, Pitch, _moveTime)->SetEase(_moveEasing)->OnComplete([this] {
        _conveyorBackground->SetLocalPosition({});
    });
}

}  // namespace vantrel
