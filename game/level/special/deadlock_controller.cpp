#include "game/level/special/deadlock_controller.h"

#include <algorithm>

#include "framework/core/debugger.h"
#include "framework/popups/popup_service.h"
#include "game/level/special/special_rules.h"

namespace vantrel {

namespace {

std::string NamesOf(const std::vector<TilePtr>& tiles) {
    std::string names;
    for (const TilePtr& tile : tiles) {
        names += std::string(" ") + KindOf(tile->SpecialTileType).Name;
        if (tile->TileType != 0) names += " " + std::to_string(tile->TileType);
        if (tile->HasLockedEffect()) names += " (held)";
    }
    return names;
}

}  // namespace

DeadlockController::DeadlockController(const PlayedBoard& field) : TileFamily(field) {
    Listen(_field.rack.OnItemMoveComplete, [this](const auto&) { LookAgainLater(); });
    Listen(_field.rack.OnItemsDestroyed, [this] { LookAgainLater(); });
    Listen(_field.board.OnItemFreed, [this](const auto&) { LookAgainLater(); });
    Listen(_field.board.OnChanged, [this] { LookAgainLater(); });
}

bool DeadlockController::IsWayOpen() const {
    return std::ranges::any_of(Tiles().Tiles(), [this](const TilePtr& tile) {
        return CanGoOnWith(Tiles(), tile) && _field.board.IsWithinReach(*tile);
    });
}

void DeadlockController::LookAgainLater() {
    constexpr float patience = 3;
    Animations().DelayedCall(&_field.board, patience,
                             [family = Ref<DeadlockController>(*this), change = ++_changes] {
                                 if (family && family->_changes == change) family->OpenWhenAtRest();
                             });
}

void DeadlockController::OpenWhenAtRest() {
    _field.whenAtRest([this, change = _changes] {
        if (_changes == change) OpenTheWay();
    });
}

void DeadlockController::OpenTheWay() {
    Rack& rack = _field.rack.Rules();
    if (_field.board.BoardsCount() == 0 || IsWayOpen()) return;
    if (Tiles().IsEmpty() && rack.Tiles().empty()) return;
    if (Service<PopupService>().IsActiveAnyPopup() || !_field.isPlaying()) return LookAgainLater();
    const Obstacles obstacles = FindObstacles(Tiles());
    const std::vector<TilePtr> leftOver = rack.Tiles();
    Debugger::LogError("deadlock: no move left",
                       NamesOf(Tiles().Tiles()) + "; in the rack" + NamesOf(leftOver));
    for (const TilePtr& tile : obstacles.held) {
        SetFree(Tiles(), *tile);
        if (tile->SpecialTileType != SpecialTileType::GoodyBag) ViewOf(tile).ShedLooks();
        _field.board.TellFreed(ViewOf(tile));
    }
    for (const TilePtr& tile : obstacles.inTheWay) ViewOf(tile).Object().SetActive(false);
    if (Tiles().IsEmpty()) {
        for (const TilePtr& tile : leftOver) {
            rack.Remove(*tile);
            ViewOf(tile).Object().SetActive(false);
        }
    }
    _field.board.LetGo(obstacles.inTheWay);
}

}  // namespace vantrel
