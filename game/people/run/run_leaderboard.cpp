#include "game/people/run/run_leaderboard.h"

#include <algorithm>

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "game/people/run/leaderboard_samurai_blitz_feature.h"
#include "game/people/run/samurai_blitz_feature.h"

namespace vantrel {

namespace {

constexpr float Pitch = 134;      ///< from row to row
constexpr float FarLeft = -2000;  ///< where new rows come from
constexpr float ClimbDelay = 1, SwapTime = 0.18f;

Vec2 PlaceOfRow(float place) { return {0, -Pitch * place}; }

}  // namespace

BaseController* SamuraiBlitzLeaderboardView::CreateController(BaseController& parent) {
    return &parent.CreateOver<SamuraiBlitzLeaderboardController>(*this);
}

void SamuraiBlitzLeaderboardController::OnViewLoaded() {
    auto* board = GetFeature<LeaderboardSamuraiBlitzFeature>();
    View()->_playerViewTemplate->Object().SetActive(false);
    Listen(View()->_scrollRect->OnValueChanged, [this](Vec2) { ShowPinnedRow(); });
    const auto take = [this](bool isOutOfReach) {
        _isOutOfReach = isOutOfReach;
        ShowBoard(View()->_moveTime);
    };
    Listen(board->OnLeaderboardUpdated, [take] { take(false); });
    Listen(board->OnOutOfReach, [take] { take(true); });
    ShowBoard(0);
    board->Fetch();
}

void SamuraiBlitzLeaderboardController::ShowBoard(float slideTime) {
    if (_isClimbing) return;  // it is shown afterwards
    const auto* board = GetFeature<LeaderboardSamuraiBlitzFeature>();
    const bool wasMissing = _currentPlayerPosition >= _rows.size();
    if (!board->IsLeaderboardEnded()) ArrangeRows(board->SeenLeaderboard(), slideTime);
    const auto own = std::ranges::find_if(_rows, [&](const Row& row) { return board->IsMe(row.player); });
    _currentPlayerPosition = static_cast<size_t>(own - _rows.begin());
    for (size_t place = 0; place < _rows.size(); ++place) ShowRow(place);
    ShowAnswer();
    if (wasMissing && own != _rows.end()) ScrollTo(static_cast<float>(_currentPlayerPosition));
    ShowPinnedRow();
    if (own != _rows.end()) PlanClimb();
}

void SamuraiBlitzLeaderboardController::ArrangeRows(PlayerScores players, float slideTime) {
    const SamuraiBlitzLeaderboardView& view = *View();
    SceneObject& content = *view._scrollRect->Content();
    std::vector<Row> before = std::exchange(_rows, {});
    for (PlayerScore& player : players) {
        const auto known =
            std::ranges::find_if(before, [&](const Row& row) { return row.player.userId == player.userId; });
        const Vec2 place = PlaceOfRow(static_cast<float>(_rows.size()));
        Ref<LeaderboardScoreView> row;
        if (known != before.end()) {
            row = known->view;
            before.erase(known);
        } else {
            row = *view._playerViewTemplate->Object().Copy(&content).Get<LeaderboardScoreView>();
            row->Object().SetActive(true);
            row->Object().Rect()->SetAnchoredPosition(place + Vec2{slideTime > 0 ? FarLeft : 0, 0});
        }
        if (slideTime > 0) view.Engine().tweens->MoveAnchored(row->Object(), place, slideTime);
        _rows.push_back({std::move(player), row});
    }
    for (const Row& gone : before) gone.view->Object().Destroy();
    content.Rect()->SetSizeDelta({content.Rect()->SizeDelta().x, Pitch * static_cast<float>(_rows.size())});
}

/// Says why there is no list, or why it lacks the player.
void SamuraiBlitzLeaderboardController::ShowAnswer() const {
    const SamuraiBlitzLeaderboardView& view = *View();
    const auto* race = GetFeature<SamuraiBlitzFeature>();
    view._loadingSpin->SetActive(_rows.empty() && !_isOutOfReach);
    view._message->SetActive(_rows.empty() && _isOutOfReach);
    view._unsentText->Object().Parent()->SetActive(_isOutOfReach && _currentPlayerPosition == _rows.size() &&
                                                   race->IsLevelCompleted());
    view._unsentText->Translate("Your time of {0} will be sent as soon as the garden can be reached.",
                                std::vector{TimedRun::TimeToString(race->BestTime())});
}

void SamuraiBlitzLeaderboardController::ShowRow(size_t place) const {
    const Row& row = _rows[place];
    const Items prize = GetFeature<LeaderboardSamuraiBlitzFeature>()->GetRewardForPosition(place + 1);
    const auto show = [&](LeaderboardScoreView& view) {
        view.Show(place + 1, row.player, TimedRun::TimeToString(row.player.score), prize);
    };
    show(*row.view);
    if (place == _currentPlayerPosition) show(*View()->_additionalPlayerView);
}

/// Brings a place into the middle, as far as the list reaches.
void SamuraiBlitzLeaderboardController::ScrollTo(float place) const {
    ScrollArea& scroll = *View()->_scrollRect;
    const float height = scroll.Viewport().Rect()->Size().y;
    const float hidden = scroll.Content()->Rect()->Size().y - height;
    if (hidden <= 0) return;
    const float above = std::clamp(Pitch * (place + 0.5f) - height / 2, 0.0f, hidden);
    scroll.SetNormalizedPosition({0, 1 - above / hidden});
}

void SamuraiBlitzLeaderboardController::ShowPinnedRow() const {
    SceneObject& pinned = View()->_additionalPlayerView->Object();
    pinned.SetActive(false);
    if (_isClimbing || _currentPlayerPosition >= _rows.size()) return;
    const ScrollArea& scroll = *View()->_scrollRect;
    const Box room = scroll.Viewport().Rect()->LocalBox();
    const float height = _rows[_currentPlayerPosition].view->Object().Rect()->Size().y;
    // Where the row will be, since it may still be on its way.
    const float top = scroll.Viewport().ToLocal(scroll.Content()->WorldPosition().XY()).y +
                      PlaceOfRow(static_cast<float>(_currentPlayerPosition)).y;
    const bool isBelow = top - height < room.min.y - 1;
    const bool isAbove = top > room.max.y + 1;
    pinned.SetActive(isBelow || isAbove);
    pinned.Rect()->SetAnchoredPosition({0, isBelow ? height : room.max.y - room.min.y});
}

/// Lets the player look at the board first.
void SamuraiBlitzLeaderboardController::PlanClimb() {
    if (std::exchange(_isClimbPlanned, true)) return;
    View()->Engine().tweens->DelayedCall(View(), ClimbDelay, WhileAlive([this] {
                                             _isClimbPlanned = false;
                                             TryClimb();
                                         }));
}

void SamuraiBlitzLeaderboardController::TryClimb() {
    auto* board = GetFeature<LeaderboardSamuraiBlitzFeature>();
    const size_t target = board->GetCurrentPlayerPosition();
    if (_currentPlayerPosition >= _rows.size() || target >= _currentPlayerPosition)
        return board->UpdateCurrentPlayerResult();
    _isClimbing = true;
    ShowPinnedRow();
    Row& own = _rows[_currentPlayerPosition];
    own.player = board->Scores()[target];
    ShowRow(_currentPlayerPosition);
    SceneObject& row = own.view->Object();
    View()->Engine().tweens->KillTarget(row);                                    // it may still be sliding
    row.SetSiblingIndex(static_cast<int>(row.Parent()->Children().size()) - 1);  // in front of the others
    const float from = static_cast<float>(_currentPlayerPosition), to = static_cast<float>(target);
    View()
        ->Engine()
        .tweens
        ->To(
            View(), [from] { return from; }, [this](float place) { ClimbTo(place); }, to,
            std::max((from - to) * Pitch / std::max(View()->_scrollSpeed, 1.0f), 0.4f))
        ->SetEase(Ease::InOutSine)
        ->OnComplete(WhileAlive([this, board, &row] {
            View()->Engine().tweens->PunchScale(row, {0.06f, 0.06f}, 0.35f, 2);
            board->UpdateCurrentPlayerResult();
            _isClimbing = false;
            ShowBoard(View()->_moveTime);
        }));
}

/// Moves the player's row up to this place. Each row that it passes slides down.
void SamuraiBlitzLeaderboardController::ClimbTo(float place) {
    _rows[_currentPlayerPosition].view->Object().Rect()->SetAnchoredPosition(PlaceOfRow(place));
    ScrollTo(place);
    while (_currentPlayerPosition > 0 && place < static_cast<float>(_currentPlayerPosition) - 0.5f) {
        std::swap(_rows[_currentPlayerPosition - 1], _rows[_currentPlayerPosition]);
        SceneObject& passed = _rows[_currentPlayerPosition].view->Object();
        Tweens& tweens = *View()->Engine().tweens;
        tweens.KillTarget(passed);  // it may still be sliding, too
        tweens.MoveAnchored(passed, PlaceOfRow(static_cast<float>(_currentPlayerPosition)), SwapTime);
        --_currentPlayerPosition;
        ShowRow(_currentPlayerPosition + 1);
        ShowRow(_currentPlayerPosition);
        PlaySound("sfx_tile_rack");
        Vibrate(VibrationTarget::SamuraiUpLeaderboard);
    }
}

}  // namespace vantrel
