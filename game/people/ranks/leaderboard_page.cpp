#include "game/people/ranks/leaderboard_page.h"

#include <algorithm>

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/flow/timer_service.h"
#include "game/level/play/gameplay_feature.h"

namespace vantrel {

BaseController* MainLeaderboardView::CreateController(BaseController& parent) {
    return &parent.CreateOver<MainLeaderboardController>(*this);
}

void MainLeaderboardController::OnViewLoaded() {
    MainLeaderboardView& view = *View();
    auto* feature = GetFeature<LeaderboardFeature>();
    _rows.emplace(*view._recyclableScrollRect,
                  [this](LeaderboardScoreView& row, const PlayerScore& player, int index) {
                      ShowRow(row, player, static_cast<size_t>(index));
                  });
    Listen(view._toggleGroup->OnTabSelected, [this](int) { OpenTab(); });
    Listen(view._worldCountryGroup->OnTabSelected, [this](int) { OpenTab(); });
    Listen(view._recyclableScrollRect->Object().Get<ScrollArea>()->OnValueChanged,
           [this](Vec2) { ShowPinnedRow(); });
    Listen(view._recyclableScrollRect->Object().Get<UIRefreshView>()->OnRefresh, [this] { Fetch(); });
    Listen(view._infoButton, [feature] { feature->ShowInfoPopup(); });
    Listen(view._playButton, [this] { GetFeature<GameplayFeature>()->GoToGameplay(); });
    Listen(view._continueButton, [this, feature] {
        if (feature->WaitingEnd()) return feature->ShowRewardPopup();
        if (!feature->ClaimReward()) Fetch();
    });
    Listen(feature->OnLeaderboardUpdated, [this] {
        if (CurrentTab() != Tab::Weekly) return;
        EndLoading();
        ShowWeek();
    });
    view._worldCountryGroup->Object().SetActive(false);
    ShowWeek();
}

/// Fetches the scores anew whenever the player comes to this page.
void MainLeaderboardController::OnScreenPositionChange(float position) {
    constexpr float infoDelay = 0.5f;
    const bool isCurrent = position > 0.99f;
    if (isCurrent && !_isScreenActive) {
        Fetch();
        View()->Engine().tweens->DelayedCall(
            View(), infoDelay, WhileAlive([this] {
                if (_isScreenActive && CurrentTab() == Tab::Weekly)
                    GetFeature<LeaderboardFeature>()->ShowInfoPopupOnceACycle();
            }));
    }
    _isScreenActive = isCurrent;
}

void MainLeaderboardController::OpenTab() {
    View()->_worldCountryGroup->Object().SetActive(CurrentTab() == Tab::Players);
    Fetch();
    if (CurrentTab() == Tab::Weekly)
        ShowWeek();
    else
        ShowScores({});
    _rows->Initialize();
}

void MainLeaderboardController::Fetch() {
    auto* feature = GetFeature<LeaderboardFeature>();
    const Tab tab = CurrentTab();
    _isLoading = tab == Tab::Players || (tab == Tab::Weekly && feature->IsActive());
    if (!_isLoading) return EndLoading();
    if (tab == Tab::Weekly) return feature->Fetch();
    feature->FetchLeaderboard(PlayersType(), WhileAlive([this](LeaderboardType type, const Result& result) {
                                  if (CurrentTab() != Tab::Players || type != PlayersType())
                                      return;  // the player has chosen another list meanwhile
                                  EndLoading();
                                  ShowScores(result.Success()
                                                 ? GetFeature<LeaderboardFeature>()->GlobalPlayerScores()
                                                 : PlayerScores(_rows->Data()));
                              }));
}

void MainLeaderboardController::EndLoading() {
    _isLoading = false;
    View()->_recyclableScrollRect->Object().Get<UIRefreshView>()->EndRefreshing();
}

void MainLeaderboardController::ShowWeek() {
    const auto* feature = GetFeature<LeaderboardFeature>();
    ShowScores(feature->IsActive() ? feature->Scores() : PlayerScores());
}

void MainLeaderboardController::ShowScores(const PlayerScores& scores) {
    const MainLeaderboardView& view = *View();
    const auto* feature = GetFeature<LeaderboardFeature>();
    const Tab tab = CurrentTab();
    _rows->Update(scores);
    const auto own =
        std::ranges::find_if(scores, [feature](const PlayerScore& player) { return feature->IsMe(player); });
    _ownPlace = static_cast<size_t>(own - scores.begin());
    if (own != scores.end()) ShowRow(*view._additionalPlayerView, *own, _ownPlace);
    ShowPinnedRow();

    const bool isWorld = tab == Tab::Players && PlayersType() == LeaderboardType::World;
    view._scoreTitle->Translate(isWorld ? "Level" : "Score");
    view._scoreTitle->Object().SetActive(!scores.empty());
    const bool hasWeek = tab == Tab::Weekly && feature->IsActive();
    const bool hasEnded = hasWeek && feature->IsLeaderboardEnded();
    view._continueButton->Object().SetActive(hasEnded && !feature->IsPrizeUnknown());
    view._newVersionNote->SetActive(hasEnded && feature->IsPrizeUnknown());
    view._timerText->Object().Parent()->SetActive(hasWeek && feature->SecondsLeft() > 0);
    if (hasWeek && feature->SecondsLeft() > 0) view._timerText->SetTime(feature->SecondsLeft());
    view._infoButton->Object().SetActive(tab == Tab::Weekly);
    view._loadingSpin->SetActive(_isLoading && scores.empty());
    ShowMessage();
}

/// Says why there is no list.
void MainLeaderboardController::ShowMessage() {
    const MainLeaderboardView& view = *View();
    const auto* feature = GetFeature<LeaderboardFeature>();
    const bool isWeek = CurrentTab() == Tab::Weekly;
    const bool isNeeded = _rows->Data().empty() && !_isLoading && (isWeek || CurrentTab() == Tab::Players);
    const bool isOutOfReach = !isWeek || (feature->IsActive() && feature->IsOutOfReach());
    const bool canJoin = isNeeded && !isOutOfReach && feature->IsActive();
    const int64_t wait = feature->TimeLeft();
    const bool isPlanned = isNeeded && !isOutOfReach && !canJoin && wait > 0;
    view._message->Object().SetActive(isNeeded);
    view._playButton->Object().SetActive(canJoin);
    view._startInTimer->Object().Parent()->SetActive(isPlanned);
    if (isOutOfReach)
        view._message->Translate("The garden can’t be reached. Please check your connection.");
    else if (canJoin)
        view._message->Translate("Win a level to join this week’s contest.");
    else if (isPlanned)
        view._message->Translate("The next contest starts in");
    else
        view._message->Translate("A contest starts soon. Win levels to join it.");
    if (isNeeded && isOutOfReach)
        TryAgainLater();
    else
        _backoff = FirstPause;
    if (isPlanned) view._startInTimer->SetTime(wait);
    if (canJoin) {
        const int level = GetFeature<GameplayFeature>()->CurrentLevel();
        view._playButton->SetButtonText(Localized("Level {0}", {std::to_string(level)}));
    }
}

/// Asks again after a while, so that the list comes by itself when the connection is back.
void MainLeaderboardController::TryAgainLater() {
    TimerService::StopTimer(_nextTry);
    _nextTry = GetService<TimerService>()->RetryLater(
        _backoff, WhileAlive([this] {
            if (_isScreenActive && !_isLoading && _rows->Data().empty()) Fetch();
        }));
}

void MainLeaderboardController::ShowRow(LeaderboardScoreView& row, const PlayerScore& player,
                                        size_t place) const {
    constexpr size_t placesWithPrize = 3;
    const bool showsPrize = CurrentTab() == Tab::Weekly && place < placesWithPrize;
    row.Show(place + 1, player, std::to_string(player.score),
             showsPrize ? GetFeature<LeaderboardFeature>()->GetRewardForPosition(place + 1) : Items());
}

void MainLeaderboardController::ShowPinnedRow() const {
    const PooledScrollRect& list = *View()->_recyclableScrollRect;
    const float room = list.Object().Get<ScrollArea>()->Viewport().Rect()->Size().y;
    const float top = list.Padding() + list.Pitch() * static_cast<float>(_ownPlace) - list.Scrolled();
    const bool isAbove = top<-1, isBelow = top + list.ItemSize()> room + 1;
    SceneObject& pinned = View()->_additionalPlayerView->Object();
    pinned.SetActive(_ownPlace < _rows->Data().size() && (isAbove || isBelow));
    constexpr float overlap = 8;  // so that nothing peeps out behind it
    pinned.Rect()->SetAnchoredPosition({0, isBelow ? list.ItemSize() - overlap : room + overlap});
}

}  // namespace vantrel
