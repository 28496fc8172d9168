/*
 * Takes a play from the request for a level to its win or loss, and settles on the way what it
 * costs in lives. Loading puts the play into its first state, the mode fetches the data,
 * `PrepareLevel` deals the boards, and `StartLevel` begins once the advertisement calls back. Such
 * callbacks compare the play's number, because another play may have begun while they waited.
 * `_wanted` is the game type asked for and `_played` the rules worked out from it. `_deal` holds
 * what is needed to deal the same boards again, so that a board left earlier can be restored.
 */
#include "game/level/play/gameplay_feature.h"

#include <limits>

#include "engine/base/hash.h"
#include "engine/base/random.h"
#include "engine/records/json.h"
#include "engine/scene/scene.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/config_resolver.h"
#include "framework/core/debugger.h"
#include "framework/overlays/system_alerts_service.h"
#include "framework/popups/popup_controller.h"
#include "framework/popups/popup_service.h"
#include "framework/states/fsm.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/inventory/held_price_feature.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/life_item_feature.h"
#include "game/ground/analytics/progress_manager.h"
#include "game/ground/states/state_ids.h"
#include "game/level/play/game_mode.h"
#include "game/level/play/gameplay_config.h"
#include "game/level/play/gameplay_controller.h"
#include "game/level/play/main_road.h"
#include "game/level/progress/level_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

GameplayFeature::GameplayFeature() = default;
GameplayFeature::~GameplayFeature() = default;

void GameplayFeature::Initialize() {
    _gameplayAnalyticsController.emplace(*Services());
    // `ModeOf` falls back on this one, so it has to stand before a mode or its rules are asked
    // for.
    _mainRoad = std::make_unique<MainRoad>(*Features());
}

// Loads the two icon sets one after the other. `onComplete` hears of the first failure, or else of
// how the second load ended.
void GameplayFeature::FetchData(Done onComplete) {
    const auto load = [this](const char* asset, GameplayTileIconsConfig& into, Done onLoaded) {
        GetService<AssetBundlesService>()->LoadRecord<GameplayTileIconsConfig>(
            "config", asset, "", [&into, onLoaded](const ResultOf<GameplayTileIconsConfig>& icons) {
                // On failure the set stays as it was. `into` refers to a field of this feature,
                // not to a local, so it is still there when the load comes back later.
                if (icons.Success()) {
                    into = icons.Data;
                    into.Initialize();
                }
                Report(onLoaded, icons);
            });
    };
    load("DefaultTileIconsConfig", _icons, [=, this](const Result& result) {
        if (result.Failed()) return Report(onComplete, result);
        load("SamuraiBlitzTileIconsConfig", _samuraiBlitzIcons, onComplete);
    });
}

int GameplayFeature::CurrentLevel() const { return GetFeature<LevelFeature>()->CurrentLevel(); }

// Counts from 1: board index 0 gives 1, index 2 gives 3. 0 means that there is no screen.
int GameplayFeature::SubLevelId() const {
    return _gameplayController ? static_cast<int>(_gameplayController->View()->_boardView->CurrentIndex()) + 1
                               : 0;
}

// A game type without a mode of its own is played by the rules of the main road, so callers get a
// mode in either case.
IGameMode& GameplayFeature::ModeOf(GameType gameType) const {
    const auto found = _modes.find(gameType);
    return found == _modes.end() ? *_mainRoad : *found->second;
}

// Works from `_wanted` and asks the mode as it is now. `_played` is a copy of the answer and has
// to be taken again when the answer may have changed.
GameRules GameplayFeature::RulesOfLevel() const {
    const IGameMode& mode = ModeOf(_wanted);
    return RulesOf(mode.IsCoinRush() ? GameType::CoinRush : _wanted, mode.IsTest());
}

void GameplayFeature::GoToGameplay(GameType gameType) {
    UsedPowerups = false;
    auto* fsm = GetService<ClientFSM>();
    if (fsm->IsIn(StateId::Gameplay)) return;
    _wanted = gameType;
    _played = RulesOfLevel();
    // Checked before the transition: without enough lives the player stays where he is, and only
    // the event is raised.
    if (_played.CostsALife && !GetFeature<LifeItemFeature>()->IsEnoughToPlay()) return OnOutOfLives.Raise();
    _isOpening = true;
    SeeWhatLivesCost();
    fsm->PerformTransition(StateTransitionId::ToGameplay);
}

void GameplayFeature::PlayCurrentLevel(LifeForTry life) {
    // Must come before a life is held below: ending a play uses up or gives back what is held, and
    // would take the new life along with the old.
    EndAsLost(true);
    SeeWhatLivesCost();
    // Set after `SeeWhatLivesCost`, which would overwrite it. A try without a life is treated like
    // one begun with infinite lives.
    if (life == LifeForTry::None) _startedWithInfiniteLives = true;
    _isLifeKept = life == LifeForTry::Kept;
    if (_isLifeKept) {
        GetFeature<UserStateFeature>()->SaveTogether(
            [this] { GetFeature<HeldPriceFeature>()->Hold(Some(ItemType::Lives, 1)); });
    }
    if (_gameplayController) _gameplayController->LoadCurrentLevel();
}

/// Settled when the player asks for a level, since an advertisement may take a while before it begins.
void GameplayFeature::SeeWhatLivesCost() {
    // False for a level that costs no life, even while lives are infinite.
    _startedWithInfiniteLives =
        RulesOf(_wanted).CostsALife && GetFeature<LifeItemFeature>()->IsInfiniteLives();
}

void GameplayFeature::ShowUntilNextPlay(std::shared_ptr<PopupControllerCore> popup, PopupDisplayMode mode,
                                        PopupOptions options) {
    // Remembered before the pointer is moved away in the next call. `LoadCurrentLevel` closes what
    // is still open of these.
    _popupsOfPlay.push_back(popup);
    GetService<PopupService>()->Show(std::move(popup), mode, std::move(options));
}

void GameplayFeature::LoadCurrentLevel() {
    _isOpening = true;
    _play.Go(PlayState::Loading);
    // The list is emptied before the loop, so a popup that is shown while another closes goes into
    // the new list and doesn't disturb this one.
    for (const auto& shown : std::exchange(_popupsOfPlay, {})) {
        const auto popup = shown.lock();
        if (popup && popup->State() != PopupState::Closed) GetService<PopupService>()->Close(popup->Id());
    }
    _played = RulesOfLevel();
    // A level without a name is reported by its number: level 12 becomes "12".
    const std::string name = Mode().LevelName();
    _gameplayAnalyticsController->OnLevelRequested(
        CurrentLevel(), _played.GameType, name.empty() ? std::to_string(CurrentLevel()) : name, MoreOfPlay());
    // The data may come late. It is dropped when the screen has gone, another play has begun, or
    // this one has ended in the meantime.
    Mode().LoadLevel([this, play = _play.Number()](const LevelData* data) {
        if (_gameplayController && _play.Number() == play && _play.Is(PlayState::Loading)) PrepareLevel(data);
    });
}

void GameplayFeature::PrepareLevel(const LevelData* data) {
    if (!data || data->BoardsList.empty() || data->BoardsList[0].TilesList.empty()) return FailToLoad();
    // Taken once more, as the mode may answer differently now that its level is loaded.
    _played = RulesOfLevel();
    DealLevel(*data);
    // The boards are dealt before the advertisement, so the play can begin as soon as it is over.
    GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::PreGame, [this, play = _play.Number()] {
        if (_gameplayController && _play.Number() == play) StartLevel();
    });
}

/// The screen may still be opening: then the way back must wait until it stands.
void GameplayFeature::FailToLoad() {
    // The play is still loading here, so a kept life goes back and no loss is told.
    EndAsLost(false);
    _gameplayAnalyticsController->OnStartLevel(nullptr, MoreOfPlay());
    Debugger::LogError("Failed to load level", std::to_string(CurrentLevel()));
    auto* fsm = GetService<ClientFSM>();
    const auto goBack = [this, fsm] {
        fsm->PerformTransition(StateTransitionId::ToLobby);
        if (auto* alerts = Services()->Find<SystemAlertsService>()) alerts->ShowGenericAlert();
    };
    if (!fsm->IsTransitionActive()) return goBack();
    _arrival = fsm->OnStateChange.Add([this, goBack](FSMState&) {
        // Ends the subscription first, so that the transition started by `goBack` doesn't call
        // this again.
        _arrival.End();
        goBack();
    });
}

/// Only now, when nothing can keep the player from playing any more, it costs something.
void GameplayFeature::StartLevel() {
    // Refused when the play was ended during the advertisement. Nothing below has run by then, so
    // no life is lost.
    if (!_play.Go(PlayState::Falling)) return;
    _isOpening = false;
    _levelContinueUsed = 0;
    IsIntroSkipped = HasNewMechanic = false;
    TakeLife();
    Mode().OnStarted();
    _gameplayAnalyticsController->OnStartLevel(&*_gameplayLevelData, MoreOfPlay());
    if (auto* publisher = Publisher()) publisher->StartStage(-1, -1, "");
    // Comes last: life, mode and reports are settled before the screen sets the tiles going.
    _gameplayController->StartCurrentLevel();
}

/// A life that was kept is taken already. It comes back if lives cost nothing by now.
void GameplayFeature::TakeLife() {
    // The mark is cleared as it is read. Otherwise `EndAsLost` would later take the play for one
    // that has not begun, and give the life back.
    if (!std::exchange(_isLifeKept, false)) return HandlePlayerLives(-1);
    auto* held = GetFeature<HeldPriceFeature>();
    HasTakenLife() ? held->UseUp() : held->GiveBack();
}

// Icons of special events count only while the event is enabled: 40 usual ones, 6 of an enabled
// event and 8 of a disabled one make 46. `DealLevel` compares this number to see whether a left
// board can be dealt again.
int GameplayFeature::IconsCount() const {
    size_t count = _icons.tileIconScenePairs.size();
    for (const SpecialEventTilesConfig& event : _icons._specialEventTilesConfigs)
        count += event._enabled ? event._tileTypeImagePairs.size() : 0;
    return static_cast<int>(count);
}

Deal GameplayFeature::MakeDeal(const LevelData& data) const {
    const auto& scenes = GetFeature<UserStateFeature>()->UserStateData()->scenes;
    const auto wanted = ChooseCollectorTile ? ChooseCollectorTile() : std::nullopt;
    Random& random = *GetService<ControllerFactory>()->GetScene().Engine().random;
    // The number seeds the dealing and starts at 1, because `DealLevel` takes 0 for no deal at
    // all. The level is a hash of its JSON, so a board left earlier no longer matches once the
    // level's data have changed.
    return {.number = random.Range(1, std::numeric_limits<int>::max()),
            .level = static_cast<int64_t>(Hash64(ToJson(data))),
            .garden = scenes.empty() ? 1 : scenes.back().sceneId,
            .icons = IconsCount(),
            .wantedTile = wanted ? wanted->Type : 0};
}

// Compares with `_deal`, so the answer counts only after `DealLevel` has settled that.
const TapIntoItChallengeLevelState* GameplayFeature::LeftBoard() const {
    const TapIntoItChallengeLevelState* left = Mode().LeftBoard();
    return left && left->deal == _deal ? left : nullptr;
}

void GameplayFeature::DealLevel(const LevelData& data) {
    // Begins with a fresh deal and replaces it by the left one if level and icon count agree. Had
    // a board been left with number 7, seed 7 is used again and the same random sequence follows.
    _deal = MakeDeal(data);
    const TapIntoItChallengeLevelState* left = Mode().LeftBoard();
    const bool isLeft =
        left && left->deal.number != 0 && left->deal.level == _deal.level && left->deal.icons == _deal.icons;
    if (isLeft) _deal = left->deal;
    // One generator serves both the level data and the icons after it. Another draw in between
    // would change all that follows, and left boards would no longer come out the same.
    Random random(static_cast<uint64_t>(_deal.number));
    _gameplayLevelData.emplace(data, random);
    // Reset before the events are raised, so that what listeners set belongs to this level alone.
    CollectedWaterTiles = CollectedClovers = CollectedYinYangTiles = 0;
    IsWaterEnabled = false;
    if (_played.HasEvents) {
        OnLevelBuilt.Raise(*_gameplayLevelData);
        OnLevelPrepared.Raise(*_gameplayLevelData);
    }
    // A left board keeps the water it was dealt with, whatever the listeners have set today.
    if (!isLeft) _deal.water = IsWaterEnabled || _played.IsTest;
    // Stays empty when no icon has the wanted type.
    std::optional<TileTypeImagePair> wanted;
    for (const TileTypeImagePair& icon : _icons.tileIconScenePairs) {
        if (icon.Type == _deal.wantedTile) wanted = icon;
    }
    const auto* config = Configs()->GetConfig<GameplayConfig>();
    const bool isNumbered = config && _played.IsOnMainRoad;
    // Garden, wanted tile and water come from the deal and not from the player's present state,
    // which may have moved on since the board was left.
    RandomTilesGenerator(GetIconsConfigForGameType(_played.GameType), random)
        .GenerateTilesForLevel(
            *_gameplayLevelData,
            {.GameType = _played.GameType,
             .SceneId = _deal.garden,
             .Sprites = isNumbered ? config->IconsForLevel(CurrentLevel()) : std::vector<std::string>(),
             .CollectorTile = wanted,
             .IsWaterEnabled = _deal.water});
    // Boards that an older game has left bear no hash, and are taken as they are.
    if (!isLeft || left->deal.tiles != 0) _deal.tiles = HashOfIcons(*_gameplayLevelData);
    // A board whose tiles or icons have changed since can't be dealt again: then the level begins anew.
    if (left && !LeftBoard()) Mode().OnLeftBoardLost();
}

// Called with -1 at the start and +1 on a win, so a won level costs nothing in the end and a lost
// one keeps the life. Both are skipped when the play has taken none.
void GameplayFeature::HandlePlayerLives(int change) {
    if (HasTakenLife()) GetService<InventoryService>()->Deposit(Some(ItemType::Lives, change));
}

/// On the main road, where the player may go on, a loss is reported when it has come. But each bomb counts.
void GameplayFeature::StopPlay(size_t board, StoppedBy by) {
    if (by == StoppedBy::Bomb && _played.HasEvents) SendGameOverAnalytics(false);
    Mode().OnStopped(board, by);
}

std::function<void()> GameplayFeature::CompleteCurrentLevel() {
    // On the main road they come with the level's reward.
    if (CollectedClovers > 0 && !_played.IsOnMainRoad && !_played.IsTest)
        GetService<InventoryService>()->Deposit(Some(ItemType::Clovers, CollectedClovers));
    return Mode().OnWon();
}

std::function<void()> GameplayFeature::WinLevel(const Items& found) {
    auto* levels = GetFeature<LevelFeature>();
    LevelCompletePopupData data;
    // Read before the level is marked as completed below, so that number and reward are those of
    // the level just won.
    data.Level = levels->CurrentLevel();
    data.Reward = levels->GetLevelReward(data.Level) + found;
    if (CollectedClovers > 0) data.Reward = data.Reward + Some(ItemType::Clovers, CollectedClovers);
    data.HasTilesLeft = _played.IsAlwaysWon && _gameplayController &&
                        !_gameplayController->View()->_boardView->Current().IsEmpty();
    // The reward waits in the record and is saved with the new level: one is never there without the other.
    auto* user = GetFeature<UserStateFeature>();
    // The end is told before the level moves on, so listeners still find the won level as the
    // current one.
    user->SaveTogether([&] {
        HandlePlayerLives(+1);
        user->AddPendingGrant(CompletedLevelRewardKey, data.Reward);
        TellEnd(true);
        levels->SetCurrentLevelCompleted();
    });
    if (auto* publisher = Publisher()) publisher->CompleteStage(1, -1, -1, "");
    OnLevelWon.Raise(data);
    // Holds a copy of the data, since the caller runs this after the function has returned.
    return [this, data] { OnWinSeen.Raise(data); };
}

/// Whoever leaves a level or begins it anew has lost it, unless it has ended before or not even begun.
void GameplayFeature::EndAsLost(bool isReported) {
    // Must be read before `Go`, which takes the play out of Loading.
    const bool hasBegun = !_play.Is(PlayState::Loading);
    if (!_play.Go(PlayState::Ended)) return;
    auto* held = GetFeature<HeldPriceFeature>();
    if (std::exchange(_isLifeKept, false)) held->GiveBack();  // nothing has begun with it
    if (!hasBegun) return;
    held->UseUp();
    if (auto* publisher = Publisher(); publisher && isReported) publisher->FailStage(-1, -1, "");
    // Listeners hear of the end even when it isn't reported. `isReported` only holds back the
    // analytics.
    if (_played.HasEvents) TellEnd(false, isReported);
    if (isReported) Mode().OnLost();
}

/// None for plays that it does not count.
IProgressManager* GameplayFeature::Publisher() const {
    return _played.GameType == GameType::Default ? Services()->Find<IProgressManager>() : nullptr;
}

// The report goes out between the two events: listeners of the first have done their work by then,
// those of the second come after it.
void GameplayFeature::TellEnd(bool isWon, bool isReported) {
    OnLevelEnding.Raise(isWon);
    // A bomb has been reported when it went off.
    if (_played.HasEvents && isReported) SendGameOverAnalytics(isWon, false);
    OnLevelEnded.Raise(isWon);
}

void GameplayFeature::SendGameOverAnalytics(bool isWon, bool isBomb) {
    Value::Map properties{{"is_hardlevel", _gameplayLevelData && _gameplayLevelData->IsHardLevel},
                          {"is_newfeature", HasNewMechanic},
                          {"is_bomb", isBomb}};
    // Raised before the map is moved on, so that listeners can still add to it.
    OnSendEgsEvent.Raise(properties);
    _gameplayAnalyticsController->GameOverAnalytics(isWon, std::move(properties));
}

Value::Map GameplayFeature::MoreOfPlay() const {
    Value::Map properties;
    OnSendPlayEvent.Raise(properties);
    return properties;
}

/// A loss is reported only when something had stopped the play. Leaving a level that still runs is none.
void GameplayFeature::Abandon() { EndAsLost(_play.Is(PlayState::Stopped)); }

// The play is ended before the transition, while its state still tells whether a loss is to be
// reported.
void GameplayFeature::Leave() {
    Abandon();
    _isOpening = false;
    GetFeature<AdsFeature>()->HideBanner();
    GetService<ClientFSM>()->PerformTransition(StateTransitionId::ToLobby);
}

bool GameplayFeature::IsForTesters() const { return Configs()->IsForTesters(); }

void GameplayFeature::TrySkipSubLevel() {
    if (_gameplayController) _gameplayController->SkipCurrentBoard();
}

std::vector<TesterCommand> GameplayFeature::Commands() {
    return {{"skip_board", "counts the board as cleared", [this](const std::string&) { TrySkipSubLevel(); }}};
}

// Paying raises the price of the next time. Going on by advertisement leaves the price alone and
// is counted in `_levelContinueUsed`, which starts at 0 with each play.
void GameplayFeature::ContinuePlayOnPrice() {
    UsedPowerups = true;
    if (_gameplayController) _gameplayController->ContinueToPlayOnPrice();
    GetFeature<LevelFeature>()->IncrementContinuePrice();
}

void GameplayFeature::ContinuePlayOnWatchAd() {
    UsedPowerups = true;
    ++_levelContinueUsed;
    // After a bomb the last move is taken back if possible. After a full rack three tiles leave
    // it.
    if (_gameplayController)
        BombExploded() ? _gameplayController->ActivateTickingBombUndo()
                       : _gameplayController->ContinueToPlayOnPrice();
}

}  // namespace vantrel
