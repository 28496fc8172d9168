#include "game/level/play/gameplay_controller.h"

#include <algorithm>
#include <ranges>

#include "engine/animation/tweens.h"
#include "engine/base/contains.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "framework/controllers/controller_factory.h"
#include "framework/flow/timer_service.h"
#include "framework/platform/feedback.h"
#include "framework/popups/popup_service.h"
#include "framework/stage/stage_service.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/inventory/held_price_feature.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/ground/debug/debug_features.h"
#include "game/level/match/power_up_hint.h"
#include "game/level/play/game_mode.h"
#include "game/level/play/gameplay_config.h"
#include "game/level/play/level_intro.h"
#include "game/level/play/match_effect.h"
#include "game/level/play/power_ups_feature.h"
#include "game/level/play/time_booster_button.h"
#include "game/level/special/special_rules.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

constexpr float FinishDelay = 0.6f;  ///< petals rise before anything covers them
constexpr float ResumeGameplayDelay = 0.5f;
constexpr float LossDelay = 0.5f;  ///< to see what has happened

/// Whether all boards can be shown a little larger without being cut. A server may send a wide board in place
/// of a small one.
bool HasSmallBoards(const GameplayLevel& level) {
    const auto isNear = [](const TilePtr& tile) {
        const Vec2i from = tile->Position, to{from.x + tile->TileSize.x, from.y + tile->TileSize.y};
        return from.x >= -5 && from.y >= -6 && to.x <= 5 && to.y <= 6;
    };
    const auto isSmall = [&](const GameplayBoard& board) {
        return std::ranges::all_of(board.TilesList, isNear);
    };
    return std::ranges::all_of(level.BoardsList, isSmall);
}

}  // namespace

void GameplayController::OnViewLoaded() {
    GameplayView& view = *View();
    _gameplayFeature = GetFeature<GameplayFeature>();
    _gameplayFeature->SetController(this);
    _powerUps.emplace(*view._boardView, *view._matchController);
    // A joker that comes from a power-up counts as a tile that was taken from the board, and as a move.
    _powerUps->TakeJoker = [this](TileItemView& joker) { ProcessDefaultTile(joker); };
    view._matchController->InitializeView(*view._boardView);
    ListenToTiles();
    ListenToButtons();
    auto* popups = GetService<PopupService>();
    for (auto* change : {&popups->OnPopupShown, &popups->OnPopupClosed})
        Listen(*change, [this](PopupControllerCore&) { UpdateBanner(); });
    view._canvasGroup->SetAlpha(0);
    LoadCurrentLevel();
}

PlayedBoard GameplayController::ForSpecialTiles() {
    GameplayView& view = *View();
    return {.board = *view._boardView,
            .rack = *view._matchController,
            .services = *Factory()->ServicesForControllers(),
            .seal = WhileAlive([this] { _powerUps->Forget(); }),
            .isPlaying = [this] { return IsLevelStarted(); },
            .whenAtRest = [this](auto callback) { WhenAtRest(std::move(callback)); },
            .onPullConnectedItem = WhileAlive([this](TileItemView& tile, const std::vector<TilePtr>& next) {
                ChangeBoard([&] { ProcessDefaultTile(tile, next); });
            }),
            .open = WhileAlive([this](const GameplayTileData& bag) {
                const Move move = View()->_boardView->Current().MoveWith(bag);
                for (const auto& family : _specialTiles) family->OnOpened(move);
            }),
            .turn = WhileAlive([this](const GameplayTileData& tile) {
                _powerUps->Forget();  // it shows what nobody knew before
                const Move move = View()->_boardView->Current().MoveWith(tile);
                for (const auto& family : _specialTiles) family->OnTurned(move);
            }),
            .onBombExplode = [this] { WhenAtRest([this] { StopPlay(StoppedBy::Bomb); }); },
            .onAddTime = WhileAlive([this] {
                const size_t board = View()->_boardView->CurrentIndex();
                View()->_levelTimer->AddTime(
                    _gameplayFeature->GameplayLevelData()->BoardsList[board].SecondsToAdd);
            })};
}

void GameplayController::ListenToTiles() {
    GameplayView& view = *View();
    view._boardView->OnItemClick = [this](TileItemView& tile) { OnTileItemClick(tile); };
    Listen(view._boardView->OnChanged, [this] { ShowHint(); });
    Listen(view._matchController->OnItemsDestroyed, [this] { ShowHint(); });
    Listen(view._matchController->OnItemMoveComplete, [this](TileItemView&) {
        ShowHint();
        TryProcessPowerUpsFTUE();
    });
    Listen(view._matchController->OnItemsMatched, [this](TileItemView& tile) {
        if (Play().Is(PlayState::Ended)) return;  // it was on its way, but what was won is counted
        _powerUps->Forget();
        _gameplayFeature->Analytics().OnMatch();
        ChangeBoard([&] { _gameplayFeature->Mode().OnTilesMatched(*tile.Data(), tile.Object()); });
        ShowMatchEffects(tile);
    });
    Listen(view._matchController->OnUpdated, [this] { OnFrame(); });
}

void GameplayController::ListenToButtons() {
    Listen(View()->_closeButton, [this] { _gameplayFeature->OnLeaveClick.Raise(); });
    _powerUpButtons = Container().GetChildControllersByType<PowerUpButtonController>();
    for (auto* button : _powerUpButtons) {
        Listen(button->OnClick, [this, button] { UsePowerUp(*button); });
    }
    for (auto* button : Container().GetChildControllersByType<TimeBoosterButtonController>()) {
        Listen(button->OnClick, [this](int seconds) { View()->_levelTimer->AddTime(seconds); });
    }
}

void GameplayController::ShowMatchEffects(const TileItemView& matched) {
    if (!_gameplayFeature->Played().HasEvents) return;
    constexpr float gap = 1.4f;
    Vec3 place = matched.Object().WorldPosition();
    for (const IMatchEffect* feature : GetService<FeatureResolver>()->All<IMatchEffect>()) {
        const std::string effect = feature->EffectOf(*matched.Data());
        if (effect.empty()) continue;
        View()->_matchController->Effects().Play(effect, place).SetIcon(matched.Icon());
        place.x += gap;
    }
}

bool GameplayController::IsLevelStarted() const {
    return Play().Is(PlayState::Playing) && !_isPowerUpAtWork &&
           std::ranges::none_of(_specialTiles, [](const auto& family) { return family->IsBusy(); });
}

bool GameplayController::IsAtRest() const {
    return View()->_matchController->Rules().IsAtRest() && !_isPowerUpAtWork &&
           std::ranges::none_of(_specialTiles, [](const auto& family) { return family->IsAtWork(); });
}

bool GameplayController::Go(PlayState state, std::optional<StoppedBy> by) {
    if (!Play().Go(state, by)) return false;
    if (Play().IsOver()) GetFeature<HeldPriceFeature>()->UseUp();
    View()->_clickBlocker->SetActive(state != PlayState::Playing && state != PlayState::SwitchingBoards);
    UpdateBanner();
    return true;
}

/// Only the play itself has a banner, and nothing that covers it.
void GameplayController::UpdateBanner() {
    const bool isPlayed = Play().Is(PlayState::Playing) || Play().Is(PlayState::SwitchingBoards);
    auto* ads = GetFeature<AdsFeature>();
    if (isPlayed && _gameplayFeature->Played().CostsALife && !GetService<PopupService>()->IsActiveAnyPopup())
        ads->ShowBanner();
    else
        ads->HideBanner();
}

/// Ends the play, also of a screen whose view never came.
void GameplayController::OnChildrenDisposed() {
    if (!_gameplayFeature) return;
    _waitForRest.clear();
    _specialTiles.clear();  // they listen to what goes on, and their board goes with this screen
    _gameplayFeature->Mode().OnPlayEnded();
    _gameplayFeature->SetController(nullptr);
    GetFeature<AdsFeature>()->HideBanner();
}

void GameplayController::LoadCurrentLevel() {
    Vibrate(VibrationTarget::PlayLevel);
    StopClocks();
    _isPowerUpAtWork = false;
    View()->_clickBlocker->SetActive(true);
    _waitForRest.clear();
    _isChanging = false;
    _specialTiles.clear();  // what they have planned for the old board ends with them, however long it fades
    View()->_matchController->Prepare(Rack::MaxMatchingSlots);
    View()->_boardView->SinkAllBoards();
    View()->_countdownView->Stop();
    View()->_tutorial->Stop();
    _guidance.End();
    _finale.End();
    View()->_usePowerUpView->Hide();
    _gameplayFeature->LoadCurrentLevel();
}

bool GameplayController::HasCountdown() const {
    return _gameplayFeature->Played().Clock == PlayClock::Countdown && _gameplayFeature->Mode().Seconds() > 0;
}

void GameplayController::StartCurrentLevel() {
    GameplayView& view = *View();
    const GameplayLevel& level = *_gameplayFeature->GameplayLevelData();
    if (_gameplayFeature->MakeSpecialTiles)
        _specialTiles = _gameplayFeature->MakeSpecialTiles(ForSpecialTiles());
    view.ShowLook(_gameplayFeature->CurrentGameType(), _gameplayFeature->Mode().Background(),
                  level.IsHardLevel);
    const std::vector<TilePtr> inRack = BuildBoards();
    std::vector<Items> rewards = _gameplayFeature->Mode().BoardRewards();
    rewards.resize(level.BoardsList.size());
    view._subLevelDotsView->Init(rewards);
    const GameRules& rules = _gameplayFeature->Played();
    view._levelTimer->Object().SetActive(HasCountdown());
    if (HasCountdown())
        view._levelTimer->Prepare(_gameplayFeature->Mode().Seconds(), rules.GameType == GameType::CoinRush);
    view._menuButton->SetActive(rules.HasMenu);
    view._closeButton->Object().SetActive(!rules.HasMenu);
    view._powerUpsGroup->SetActive(rules.HasPowerUps);
    view._timeBoostersGroup->SetActive(HasCountdown() && !rules.IsAlwaysWon);
    for (auto* button : _powerUpButtons) button->PrepareView();
    view._powerUpHintTooltipView->HideImmediately();
    view._canvasGroup->SetInteractable(true);
    view.Engine().tweens->KillTarget(*view._canvasGroup);
    view.Engine()
        .tweens->Fade(*view._canvasGroup, 1, view._gameplayFadeInDuration)
        ->SetDelay(view._gameplayFadeInDelay);
    SetCurrentBoard(view._boardView->CurrentIndex());
    for (const TilePtr& tile : inRack) {
        view._boardView->RemoveTileItem(*tile);
        view._matchController->AddTileInstantly(view._boardView->ViewOf(*tile));
    }
    ChangeBoard([] {});  // who leaves before the first touch finds this board, too
    view._boardView->Object().SetActive(false);
    _gameplayFeature->Mode().Introduce(InThisPlay([this] { PlayIntro(); }));
}

std::vector<TilePtr> GameplayController::BuildBoards() {
    const auto* left = _gameplayFeature->LeftBoard();
    const size_t current = left ? static_cast<size_t>(left->subLevelNumber) : 0;
    std::vector<TilePtr> inRack;
    const auto arrange = [&](size_t index, TileBoard& board) {
        _dealt.emplace_back(board);
        if (left && index == current) inRack = _dealt.back().ComeBack(*left, board);
    };
    _dealt.clear();
    const GameplayTileIconsConfig& icons =
        _gameplayFeature->GetIconsConfigForGameType(_gameplayFeature->CurrentGameType());
    View()->_boardView->BuildLevelBoards(*_gameplayFeature->GameplayLevelData(), icons, BoardScale(),
                                         arrange);
    if (current < _dealt.size()) View()->_boardView->ShowBoardView(current);
    return inRack;
}

float GameplayController::BoardScale() {
    const auto* config = GetConfig<GameplayConfig>();
    const bool hasPowerUps = std::ranges::any_of(
        _powerUpButtons, [](const auto* button) { return !button->IsLocked() || button->CanBeUnlocked(); });
    const bool isPlain = config && !hasPowerUps && _gameplayFeature->Played().GameType == GameType::Default;
    return isPlain && HasSmallBoards(*_gameplayFeature->GameplayLevelData())
               ? std::max(1.0f, config->TryGetScaleForLevel(_gameplayFeature->CurrentLevel()))
               : 1;
}

bool GameplayController::IsVeryFirst() const {
    const GameRules& rules = _gameplayFeature->Played();
    return _gameplayFeature->CurrentLevel() == 1 && rules.GameType == GameType::Default && !rules.IsTest;
}

void GameplayController::PlayIntro() {
    View()->_boardView->Object().SetActive(true);
    const auto dealt = InThisPlay([this] { ShowIntros(); });
    if (GetFeature<DebugSkipAnimationFeature>()->Skips(DebugSkip::SkipGameplayAnimations)) return dealt();
    if (!IsVeryFirst()) return DealTiles(dealt);
    View()->_boardView->Object().SetActive(false);
    const auto deal = InThisPlay([this, dealt] {
        _guidance.End();
        View()->_boardView->Object().SetActive(true);
        DealTiles(dealt);
    });
    _guidance.Ask(GetService<StageService>(), StageRole::Show, [this, deal] { View()->_intro->Show(deal); });
}

/// Introductions come one after the other, and then the play begins.
void GameplayController::ShowIntros() {
    std::function<void()> next = InThisPlay([this] { OnLevelStarted(); });
    if (_gameplayFeature->Played().HasEvents) {
        for (ILevelIntro* feature : GetService<FeatureResolver>()->All<ILevelIntro>() | std::views::reverse)
            next = [feature, next] { feature->ShowBeforePlay(next); };
    }
    next();
}

/// Who plays against the clock is given time to look around.
void GameplayController::DealTiles(const std::function<void()>& onComplete) {
    const bool hasClock = _gameplayFeature->Played().Clock != PlayClock::None;
    View()->_boardView->PlayFallingTiles(hasClock ? [] {} : onComplete);
    if (hasClock)
        View()->_countdownView->PlayCountdownAnimation(
            _gameplayFeature->CurrentGameType() == GameType::CoinRush, onComplete);
}

void GameplayController::SetCurrentBoard(size_t index) {
    View()->_matchController->Prepare(Rack::MaxMatchingSlots);
    View()->_subLevelDotsView->EnableSubLevel(index, _gameplayFeature->Mode().PassedBoards());
    const std::string title = _gameplayFeature->Mode().Title();
    title.empty() ? View()->UpdateSubLevelTitle(index + 1, View()->_boardView->BoardsCount())
                  : View()->UpdateLevelTitle(title, _gameplayFeature->CurrentLevel());
    for (const auto& family : _specialTiles) family->Prepare();
    _gameplayFeature->OnBoardChanged.Raise(index);
    _powerUps->Forget();
}

TapIntoItChallengeLevelState GameplayController::LeaveBoard() const {
    BoardView& board = *View()->_boardView;
    TapIntoItChallengeLevelState left;
    left.deal = _gameplayFeature->CurrentDeal();
    left.subLevelNumber = static_cast<int>(board.CurrentIndex());
    _dealt[board.CurrentIndex()].Leave(board.Current(), View()->_matchController->Rules().Tiles(), left);
    return left;
}

void GameplayController::OnLevelStarted() {
    if (!Go(PlayState::Playing)) return;
    InitializeCurrentBoardData();
    if (_gameplayFeature->IsIntroSkipped) GetService<StageService>()->SkipShows();
    if (HasCountdown()) View()->_levelTimer->Run(InThisPlay([this] { OnCountdownTimerEnd(); }));
    _gameplayFeature->Mode().OnPlayBegan();
    _gameplayFeature->OnLevelStarted.Raise();
    if (IsVeryFirst()) PlayTutorial();
}

void GameplayController::InitializeCurrentBoardData() {
    for (const auto& family : _specialTiles) family->Initialize();
}

void GameplayController::OnTileItemClick(TileItemView& tile) {
    if (!IsLevelStarted() || !_gameplayFeature->Mode().CanPayTouch() ||
        !View()->_matchController->Rules().HasAvailableSlots() || tile.TweenMove)
        return;
    // Whoever has only read what a tile waits for has not played yet.
    if (CanGoOnWith(View()->_boardView->Current(), tile.Data())) GetFeature<HeldPriceFeature>()->UseUp();
    _gameplayFeature->Analytics().OnTouched(*tile.Data());
    // A touch that only shows that a rope still holds the tile does not count.
    const bool isTied = !tile.Data()->Connections.empty();
    ChangeBoard([&] {
        const bool isAnswered =
            std::ranges::any_of(_specialTiles, [&](const auto& family) { return family->OnTap(tile); });
        if (!isAnswered) ProcessDefaultTile(tile);
        if (!isAnswered || !isTied) _gameplayFeature->Mode().OnTouched();
    });
}

void GameplayController::ChangeBoard(const std::function<void()>& change) {
    if (_gameplayFeature->Played().Leaving != LeavingCost::Nothing) return change();
    const auto save = [this] { _gameplayFeature->Mode().SaveCurrentLevelState(LeaveBoard()); };
    auto* user = GetFeature<UserStateFeature>();
    user->SaveTogether([&] {
        change();
        save();
    });
    if (std::exchange(_isChanging, true)) return;
    WhenAtRest([this, user, save] {
        _isChanging = false;
        if (!Play().Is(PlayState::SwitchingBoards) && !Play().Is(PlayState::Ended)) user->SaveTogether(save);
    });
}

void GameplayController::ProcessDefaultTile(TileItemView& tile, const std::vector<TilePtr>& next) {
    PlaySound("sfx_tile_tap", 0, View()->Engine().decoration->Range(0.97f, 1.03f));
    Vibrate(tile.Data()->IsPlain() ? VibrationTarget::DefaultTileProcess
                                   : VibrationTarget::SpecialTileProcess);
    Move move = View()->_boardView->Current().MoveWith(*tile.Data());
    std::erase_if(move.open, [&next](const TilePtr& other) { return Contains(next, other); });
    if (tile.Data()->IsMember() || KindOf(tile.Data()->SpecialTileType).ShowsNewsWhenTaken) {
        _powerUps->Forget();  // its place is taken at once, or it shows what nobody knew before
    } else {
        _powerUps->Remember(tile.Data());
    }
    View()->_boardView->RemoveTileItem(*tile.Data());
    for (const auto& family : _specialTiles) family->OnTaken(move);
    View()->_matchController->AddTile(tile);
}

/// This is how a level ends: `CheckIfOver` sees that a board is cleared, or that there is no way on. Time and
/// bombs make themselves heard. What is cleared leads to `CompleteLevel`, all else to `StopPlay`.
void GameplayController::OnFrame() {
    CheckIfOver();
    TellRest();
    UpdatePowerUpAvailable();
}

void GameplayController::TellRest() {
    if (_waitForRest.empty() || !IsAtRest()) return;
    const auto callback = std::move(_waitForRest.front());
    _waitForRest.pop_front();
    callback();
}

void GameplayController::CheckIfOver() {
    if (!Play().Is(PlayState::Playing) || _isPowerUpAtWork) return;
    MatchController& rack = *View()->_matchController;
    BoardView& board = *View()->_boardView;
    if (board.Current().IsEmpty() && rack.Rules().Tiles().empty()) {
        // The next board pushes this one away, with whatever its last tiles still have to show.
        if (board.IsOnLastBoard() || IsAtRest()) CompleteCurrentBoard();
        return;
    }
    // What the last touch has set going may still clear the board, or make room. And a bomb that has gone off
    // with it comes first, since taking that back mends a full rack, too.
    if (!IsAtRest() ||
        std::ranges::any_of(_specialTiles, [](const auto& family) { return family->IsStopping(); }))
        return;
    if (rack.Rules().IsLost()) {
        rack.ShowLoss();
        StopPlay(StoppedBy::FullRack);
    } else if (!_gameplayFeature->Mode().CanPayTouch()) {
        StopPlay(StoppedBy::EmptyPurse);
    }
}

/// Whoever has taken the last tile in time has made it: what is still on its way will match, and the rest may
/// leave by itself. And whoever has taken the third clock in time gets what it brings.
void GameplayController::OnCountdownTimerEnd() {
    if (View()->_matchController->Rules().WillMatch(SpecialTileType::Time))
        return View()->_levelTimer->AskAgain();
    BoardView& board = *View()->_boardView;
    const auto isForPlayer = [](const TilePtr& tile) {
        const TileTouch touch = KindOf(tile->SpecialTileType).Touch;
        return touch == TileTouch::Takes || touch == TileTouch::Opens;
    };
    if (!board.IsOnLastBoard() || std::ranges::any_of(board.Current().Tiles(), isForPlayer))
        return StopPlay(StoppedBy::Time);
    WhenAtRest([this, &board] {
        if (!board.Current().IsEmpty()) StopPlay(StoppedBy::Time);
    });
}

void GameplayController::StopClocks() {
    View()->_levelTimer->StopTime();
    _gameplayFeature->Mode().OnPlayEnded();
}

void GameplayController::StopPlay(StoppedBy by) {
    if (_gameplayFeature->Played().IsAlwaysWon) return CompleteLevel();
    if (!Go(PlayState::Stopped, by)) return;
    StopClocks();
    DuckMusic(3);
    PlaySound("sfx_lose");
    GetService<TimerService>()->StartTimer(
        LossDelay,
        InThisPlay([this, by] { _gameplayFeature->StopPlay(View()->_boardView->CurrentIndex(), by); }));
}

void GameplayController::CompleteCurrentBoard() {
    BoardView& board = *View()->_boardView;
    _gameplayFeature->Analytics().SendCompleteSubLevelAnalytics(board.CurrentIndex(), board.BoardsCount());
    const size_t next = board.CurrentIndex() + 1;
    if (next >= board.BoardsCount()) return CompleteLevel();
    if (!Go(PlayState::SwitchingBoards)) return;
    PlaySound("sfx_board_cleared");
    board.SwitchBoard(next, InThisPlay([this, next] {
                          if (!Play().Is(PlayState::SwitchingBoards)) return;  // the time has run out
                          Go(PlayState::Playing);
                          SetCurrentBoard(next);
                          InitializeCurrentBoardData();
                          ChangeBoard([] {});
                      }));
}

/// The win is saved at once, but it is seen only when nothing covers the board any more.
void GameplayController::CompleteLevel() {
    if (!Go(PlayState::Ended)) return;
    StopClocks();
    const auto leave = InThisPlay([this, goOn = _gameplayFeature->CompleteCurrentLevel()] {
        _finale.End();
        View()->_canvasGroup->SetInteractable(false);
        View()->Engine().tweens->Fade(*View()->_canvasGroup, 0, 0.3f);
        goOn();
    });
    _finale.Ask(GetService<StageService>(), StageRole::Show, InThisPlay([this, leave] {
                    View()->_matchController->Celebrate();
                    DuckMusic(3.5f);
                    PlaySound("sfx_win");
                    Vibrate(VibrationTarget::LevelComplete);
                    GetService<TimerService>()->StartTimer(FinishDelay, leave);
                }));
}

void GameplayController::ContinueToPlayOnPrice() {
    for (const auto& family : _specialTiles) family->OnContinue();
    const auto goOn = InThisPlay([this] {
        View()->_matchController->ContinuePlay();
        Go(PlayState::Playing);
    });
    GetService<TimerService>()->StartTimer(
        ResumeGameplayDelay, InThisPlay([this, goOn] { _powerUps->Use(ItemType::ThreeOutPowerUp, goOn); }));
}

void GameplayController::ActivateTickingBombUndo() {
    // The same move may have filled the rack. If it can't be taken back, that would end the level again.
    if (View()->_matchController->Rules().IsLost() && !_powerUps->CanUndo()) return ContinueToPlayOnPrice();
    for (const auto& family : _specialTiles) family->OnContinue();
    View()->_matchController->ContinuePlay();
    if (!Go(PlayState::Playing) || !_powerUps->CanUndo()) return;
    SetPowerUpAtWork(true);
    _powerUps->Use(ItemType::UndoPowerUp, InThisPlay([this] { SetPowerUpAtWork(false); }));
}

void GameplayController::SkipCurrentBoard() {
    if (!Play().Is(PlayState::Playing)) return;
    View()->_matchController->DestroyTiles();
    CompleteCurrentBoard();
}

PowerUpButtonController* GameplayController::ButtonOf(ItemType powerUp) {
    for (auto* button : _powerUpButtons) {
        if (button->Kind() == powerUp) return button;
    }
    return nullptr;
}

bool GameplayController::IsAvailable(ItemType kind) const {
    return View()->_boardView->BoardsCount() > 0 && _powerUps->CanUse(kind);
}

bool GameplayController::CanUse(ItemType powerUp) const { return IsLevelStarted() && IsAvailable(powerUp); }

void GameplayController::UpdatePowerUpAvailable() {
    for (auto* button : _powerUpButtons) {
        const bool isAvailable = IsAvailable(button->Kind());
        button->ShowAvailable(isAvailable);
        UsePowerUpView& guide = *View()->_usePowerUpView;
        if (!isAvailable && guide.IsFor(button->View()->Object())) guide.Hide();
    }
}

void GameplayController::ShowHint() {
    const bool hasPowerUp =
        std::ranges::any_of(_powerUpButtons, [](const auto* button) { return !button->IsLocked(); });
    BoardView& board = *View()->_boardView;
    View()->_powerUpHintTooltipView->Show(hasPowerUp && !_isPowerUpAtWork && board.BoardsCount() > 0 &&
                                          IsHintRequired(board.Current(), View()->_matchController->Rules()));
}

void GameplayController::SetPowerUpAtWork(bool isAtWork) {
    _isPowerUpAtWork = isAtWork;
    ShowHint();
}

void GameplayController::UsePowerUp(PowerUpButtonController& button) {
    const ItemType kind = button.Kind();
    if (!CanUse(kind)) return;
    GetFeature<HeldPriceFeature>()->UseUp();
    // While three tiles leave the rack, others may come.
    const bool isBlocking = kind != ItemType::ThreeOutPowerUp;
    if (isBlocking) SetPowerUpAtWork(true);
    Vibrate(VibrationTarget::UsePowerup);
    View()->_usePowerUpView->Hide();
    _powerUps->Use(kind, InThisPlay([this, isBlocking] {
                       if (isBlocking) SetPowerUpAtWork(false);
                   }));
    button.Withdraw();
}

void GameplayController::TryProcessPowerUpsFTUE() {
    const Rack& rack = View()->_matchController->Rules();
    const bool isOver = !rack.HasAvailableSlots() || View()->_boardView->Current().IsEmpty();
    // While a match is leaving the rack, no power-up is offered: its tiles could not be taken back any more
    // once the popup has gone.
    if (!IsLevelStarted() || isOver || rack.SetsCount() > 0 || !_gameplayFeature->Played().HasPowerUps ||
        _guidance.IsAsked() || GetService<PopupService>()->IsOnStage())
        return;
    for (const PowerUpKind& powerUp : PowerUps) {
        const ItemType kind = powerUp.type;
        auto* button = ButtonOf(kind);
        if (!button || !button->CanBeUnlocked() || !IsAvailable(kind)) continue;
        return GetFeature<PowerUpsFeature>()->ShowUnlockPowerUpPopup(
            kind, WhileAlive([this, kind, button] {
                button->GiveFreePowerup();
                // A match may have left the rack meanwhile, so that there is nothing to take back.
                const auto* data = GetFeature<PowerUpsFeature>()->GetDataForPowerUp(kind);
                if (data && IsAvailable(kind))
                    View()->_usePowerUpView->Show(button->View()->Object(), Localized(data->TooltipText));
            }));
    }
}

/// Shows by itself how three alike are collected.
void GameplayController::PlayTutorial() {
    BoardView& board = *View()->_boardView;
    const TileType type = board.Current().Tiles().front()->TileType;
    std::vector<Ref<SceneObject>> tiles;
    for (const TilePtr& tile : board.Current().Tiles()) {
        if (tiles.size() < 3 && tile->TileType == type) tiles.push_back(board.ViewOf(*tile).Object());
    }
    View()->_clickBlocker->SetActive(true);
    const auto take = [this, tiles](size_t tap) {
        if (tiles[tap]) ProcessDefaultTile(*tiles[tap]->Get<TileItemView>());
        _powerUps->Forget();
    };
    const auto end = [this] {
        _guidance.End();
        View()->_clickBlocker->SetActive(false);
    };
    _guidance.Ask(GetService<StageService>(), StageRole::Show,
                  [this, tiles, take, end] { View()->_tutorial->PlayFTUEAnimation(tiles, take, end); });
}

}  // namespace vantrel
