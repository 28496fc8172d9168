/*
 * Plays a level by pressing on tiles and letting frames pass, and tells what went wrong in a
 * sentence, with an empty string for success. Win waits for a board and has ClearBoard solve it as
 * a whole, or, where the solver doesn't apply, ClearSpecialBoard choose tile by tile. Lose fills
 * the rack with tiles that match as few others as possible. Every tile goes through Take, which
 * deals with popups and new power-ups first. The level can end during any frame, so the methods
 * hold its view in a Ref and test it again after waiting.
 */
#include "apps/game/level_player.h"

#include <algorithm>

#include "engine/runtime/runtime.h"
#include "framework/core/running_services.h"
#include "framework/popups/popup_service.h"
#include "game/level/play/gameplay_controller.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/play/power_up_popups.h"
#include "game/level/special/container_rules.h"
#include "game/level/special/ftue_feature.h"
#include "game/level/special/special_rules.h"
#include "tools/player/board_player.h"
#include "tools/player/board_solver.h"

namespace vantrel {

namespace {

constexpr int LongestWait = 60 * 20;  ///< frames
constexpr int FramesPerTile = 9;      ///< a quick player
constexpr size_t WaysInMind = 300;

/// The tiles that will stay in the rack. Three alike leave it, even while the last one is still on its way.
std::vector<TilePtr> AtRest(const Rack& rack) {
    std::vector<TilePtr> tiles = rack.Tiles();
    std::erase_if(tiles, [](const TilePtr& tile) { return tile->State >= TileItemState::ThreeMatched; });
    // After a removal `i` stays, because the next tile has moved to its place. With A B B B A, the
    // three B go at i = 1 and A A remains, too short for another round. The sum `i + 2` also keeps
    // the unsigned size from wrapping when there are fewer than two tiles.
    for (size_t i = 0; i + 2 < tiles.size();) {
        const auto three = tiles.begin() + static_cast<std::ptrdiff_t>(i);
        const bool areAlike =
            Rack::TryMatchTiles(*three[0], *three[1]) && Rack::TryMatchTiles(*three[1], *three[2]);
        if (areAlike)
            tiles.erase(three, three + 3);
        else
            ++i;
    }
    return tiles;
}

}  // namespace

// Searches anew at each call and gives null when no such view is active, so the result should not
// be kept across frames.
template <class TView>
TView* LevelPlayer::Shown() const {
    for (const auto& root : _runtime.scene.Roots()) {
        if (auto* view = root->GetBelow<TView>(); view && view->Object().IsActive()) return view;
    }
    return nullptr;
}

GameplayView* LevelPlayer::View() const { return Shown<GameplayView>(); }

void LevelPlayer::Frames(int count) {
    for (int i = 0; i < count; ++i) _frame();
}

bool LevelPlayer::WaitForBoard() {
    // The frame passes in the loop's header, so each `continue` below waits one frame and then
    // looks at everything afresh.
    for (int frame = 0; frame < LongestWait; ++frame, Frames(1)) {
        if (!ClosePopups()) return false;
        GameplayView* view = View();
        if (!view || view->_boardView->BoardsCount() == 0 || view->_boardView->Current().IsEmpty()) continue;
        if (!view->_matchController->Rules().HasAvailableSlots())
            continue;  // lost; the next play is on its way
        if (UseNewPowerUp()) continue;
        const std::vector<TilePtr> open = view->_boardView->Current().GetExposedOnly();
        // One exposed tile without a cover is enough here, as Take waits for the cover of its own
        // tile.
        const bool canTouch = std::ranges::any_of(open, [&](const TilePtr& tile) {
            return !_runtime.input.CoverOf(_runtime.scene, view->_boardView->ViewOf(*tile).Object());
        });
        const auto* game = RunningServices::Find<FeatureResolver>()->Resolve<GameplayFeature>()->Controller();
        if (canTouch && !view->_clickBlocker->IsActive() && game && game->IsLevelStarted()) return true;
    }
    return false;
}

/// Closes whatever has come up in the middle of a level.
bool LevelPlayer::ClosePopups() {
    // Asks for the service anew each time, since closing a popup may start the game anew.
    const auto isAnyOpen = [] {
        const auto* popups = RunningServices::Find<PopupService>();
        return popups && popups->IsActiveAnyPopup();
    };
    for (int frame = 0; isAnyOpen() && frame < LongestWait; ++frame) {
        // Presses at frames 30, 90, 150 and so on, which gives a popup time to appear and to react
        // before the next press.
        if (frame % 60 == 30) {
            _runtime.input.BackPressed();
            // The back key does not close these two: the player has to read what is new.
            if (auto* news = Shown<UnlockNewMechanicsView>()) news->Close();
            if (auto* helper = Shown<UnlockPowerUpView>()) helper->Close();
        }
        Frames(1);
    }
    return !isAnyOpen();
}

// Lasts FramesPerTile frames in all: 2 with the finger down and 7 after it is lifted.
void LevelPlayer::Touch(Vec2 place) {
    _runtime.input.PointerDown(_runtime.scene, place);
    Frames(2);
    _runtime.input.PointerUp(_runtime.scene, place);
    Frames(FramesPerTile - 2);
}

bool LevelPlayer::UseNewPowerUp() {
    constexpr int framesOfPowerUp = 150;
    GameplayView* view = View();
    // The level may end meanwhile, and its screen with it.
    const Ref<SceneObject> overlay = view ? &view->_usePowerUpView->Object() : nullptr;
    if (!overlay || !overlay->IsActive()) return false;
    const Vec2 place = overlay->FindBelow("hole")->WorldPosition().XY();
    // The popup that has explained it may have left only now.
    for (int frame = 0; !_runtime.input.ElementAt(_runtime.scene, place) && frame < framesOfPowerUp; ++frame)
        Frames(1);
    Touch(place);
    Frames(framesOfPowerUp);
    // An overlay that has vanished together with its level counts as used, too.
    return !overlay || !overlay->IsActive();
}

std::string LevelPlayer::Take(const TilePtr& tile) {
    const GameplayView* view = View();
    // ClosePopups and UseNewPowerUp let frames pass, in which the tile's object may vanish; the
    // Ref shows that afterwards.
    const Ref<SceneObject> object = view ? &view->_boardView->ViewOf(*tile).Object() : nullptr;
    ClosePopups();
    // Gives success although the tile was not touched. ClearBoard learns of it from the tile's
    // state, and ClearSpecialBoard and Lose simply choose again.
    if (UseNewPowerUp()) return {};
    // Null for a vanished object as well, which ends the wait below; the test after the loop tells
    // the two cases apart.
    const auto coverOf = [&] { return object ? _runtime.input.CoverOf(_runtime.scene, *object) : nullptr; };
    // A gift may rise or fly over the tile, and then show what is in it.
    constexpr int patience = 180;
    for (int frame = 0; frame < patience && coverOf(); ++frame) {
        ClosePopups();
        Frames(1);
    }
    if (!object) return "the level has gone";
    if (SceneObject* cover = coverOf()) return cover->Name() + " covers " + object->Name();
    Touch(object->WorldPosition().XY());
    return {};
}

// Needs a view on the screen, as it doesn't test for one. Whatever has to be opened or turned over
// comes first and leaves `way` untouched.
TilePtr LevelPlayer::ChooseNext(std::vector<int>& way) {
    const GameplayView& view = *View();
    const TileBoard& board = view._boardView->Current();
    const Rack& rack = view._matchController->Rules();
    std::vector<TilePtr> open = board.GetExposedOnly();
    const auto closed = std::ranges::find_if(
        open, [](const TilePtr& tile) { return CanOpenBag(*tile) || CanTurnOver(*tile); });
    if (closed != open.end()) return *closed;
    way = FindWay(board, rack.Tiles(), rack.SlotsCount(), _chance, way);
    // With a way of 12, 5, 9 only tile 12 stays in `open`, and the way becomes 5, 9 for the next
    // call. It is shortened after this filter, which still reads its first entry. Without a way,
    // all open tiles that can be taken are left for ChooseTile.
    std::erase_if(open, [&](const TilePtr& tile) {
        return !CanBeTaken(*tile) || (!way.empty() && tile->Id != way[0]);
    });
    if (!way.empty()) way.erase(way.begin());
    return ChooseTile(open, rack.Tiles(), rack.SlotsCount());
}

/// Ice melts and keys fly in their own time.
std::string LevelPlayer::ClearSpecialBoard() {
    const Ref<GameplayView> view = *View();
    const auto* feature = RunningServices::Find<FeatureResolver>()->Resolve<GameplayFeature>();
    const size_t board = view->_boardView->CurrentIndex();
    std::vector<int> way;
    for (int frame = 0; frame < LongestWait; ++frame) {
        // Another board, an empty one or a vanished level all mean that this board is done.
        if (!view || view->_boardView->CurrentIndex() != board || view->_boardView->Current().IsEmpty())
            return {};
        if (feature->Play().IsOver()) return "the rack is full";
        const bool isMyTurn =
            feature->Controller()->IsAtRest() && view->_matchController->Rules().HasAvailableSlots();
        const TilePtr tile = isMyTurn ? ChooseNext(way) : nullptr;
        if (!tile) {
            ClosePopups();  // a gift stays until it has been seen
            Frames(1);
            continue;
        }
        // Starts the count anew, so LongestWait limits the time without progress and not the whole
        // board. Tiles that are merely opened or turned over don't reset it, so one that never
        // reacts can't hold the loop forever.
        if (CanBeTaken(*tile)) frame = 0;
        if (std::string fault = Take(tile); !fault.empty()) return fault;
    }
    return "nothing can be taken any more";
}

// Each new plan uses up one of `plansLeft`, so a board on which touches have no effect ends in a
// fault and not in endless recursion.
std::string LevelPlayer::ClearBoard(int plansLeft) {
    if (plansLeft == 0) return "tiles can't be taken though nothing covers them";
    const Ref<GameplayView> view = View();
    if (!view) return "the level has gone";
    if (!CanSolve(view->_boardView->Current().Tiles())) return ClearSpecialBoard();
    // The solver gets the rack without threes that are about to leave, since these would take up
    // slots in its plan.
    const auto order =
        SolveBoard(view->_boardView->Current().Tiles(), AtRest(view->_matchController->Rules()),
                   view->_matchController->Rules().SlotsCount(), WaysInMind);
    if (!order) return "the board can't be cleared";
    // The order holds only while each of its tiles is really taken; once one is not, the rest is
    // dropped and the board is solved again from its present state.
    for (const TilePtr& tile : *order) {
        // What flies takes room a little longer than in the plan.
        for (int frame = 0;
             view && !view->_matchController->Rules().HasAvailableSlots() && frame < LongestWait; ++frame)
            Frames(1);
        if (std::string fault = Take(tile); !fault.empty()) return fault;
        // It was not taken: a power-up has changed the plan.
        if (tile->State <= TileItemState::Exposed) return ClearBoard(plansLeft - 1);
    }
    return {};
}

std::string LevelPlayer::Win() {
    if (!WaitForBoard()) return "there is no level to play";
    const Ref<GameplayView> view = *View();
    // `last` is worked out once, while the view surely exists: 3 boards give index 2. WaitForBoard
    // has made sure that there is at least one. A view that has gone counts as cleared.
    const auto isCleared = [&view, last = view->_boardView->BoardsCount() - 1] {
        return !view || (view->_boardView->CurrentIndex() == last && view->_boardView->Current().IsEmpty());
    };
    constexpr int mostRounds = 50;
    // A round ends with its board cleared or with tiles still left on it; either way the next one
    // waits and plans anew.
    for (int round = 0; !isCleared(); ++round) {
        if (round == mostRounds) return "the board never becomes empty";
        if (!WaitForBoard()) return "the next board never came";
        if (std::string fault = ClearBoard(); !fault.empty()) return fault;
        // Some tiles, such as pieces of a puzzle, leave by themselves.
        constexpr int framesToLeave = 180;
        for (int frame = 0; frame < framesToLeave && view && !view->_boardView->Current().IsEmpty(); ++frame)
            Frames(1);
    }
    return {};
}

/// Takes tiles of which the rack has none yet.
std::string LevelPlayer::Lose() {
    if (!WaitForBoard()) return "there is no level to play";
    const Ref<GameplayView> view = *View();
    const LevelPlay& play = RunningServices::Find<FeatureResolver>()->Resolve<GameplayFeature>()->Play();
    // Counts turns of the loop: a wait is one frame, but taking a tile is one turn, however many
    // frames it needs.
    for (int frame = 0; view && !play.IsOver(); ++frame) {
        if (frame == LongestWait) return "the rack never fills";
        if (!view->_matchController->Rules().HasAvailableSlots()) {
            Frames(1);  // the last ones may yet match
            continue;
        }
        const std::vector<TilePtr> rack = view->_matchController->Rules().Tiles();
        std::vector<TilePtr> open = view->_boardView->Current().GetExposedOnly();
        std::erase_if(open, [](const TilePtr& tile) { return !CanBeTaken(*tile); });
        const auto countInRack = [&](const TilePtr& tile) {
            return std::ranges::count_if(
                rack, [&](const TilePtr& other) { return Rack::TryMatchTiles(*tile, *other); });
        };
        const auto least = std::ranges::min_element(
            open, [&](const TilePtr& a, const TilePtr& b) { return countInRack(a) < countInRack(b); });
        // Two alike in the rack mean that a third would make them leave. With A A B in the rack
        // and A and B open, the counts are 2 and 1, so B is taken; after that both have 2, and no
        // open tile can fill the rack for good.
        if (least == open.end() || countInRack(*least) >= 2) return "every tile matches";
        if (std::string fault = Take(*least); !fault.empty()) return fault;
    }
    return {};
}

}  // namespace vantrel
