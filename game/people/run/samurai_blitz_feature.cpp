/*
 * Runs a timed level race on the server's cycles: decides whether it is on, what a try costs and
 * whether a run counts. Fetched content starts FollowCycle, which raises OnStateUpdated for the
 * views. A try reaches GoToGameplay with or without an advertisement; then the mode methods take
 * over, where LoadLevel fixes the cycle of the run, OnStarted settles the price, OnPlayBegan
 * starts the clock and OnWon stores the time and sends it to the leaderboard feature. That
 * feature's events lead to a reward, a resend or a later retry. Tries and the best time live in
 * the saved record behind Data.
 */
#include "game/people/run/samurai_blitz_feature.h"

#include <algorithm>
#include <cstring>

#include "framework/content/asset_bundles_service.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/config_resolver.h"
#include "framework/flow/mono_service.h"
#include "framework/flow/timer_service.h"
#include "framework/popups/popup_service.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/inventory/held_price_feature.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/notices/notice_popup.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/items/item_kinds.h"
#include "game/level/levels/level_data.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/progress/level_assets.h"
#include "game/people/run/leaderboard_samurai_blitz_feature.h"
#include "game/people/run/run_popups.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

/// Waits among the player's rewards, from the end of an advertisement until the first touch of its run.
constexpr char PaidRun[] = "samurai_blitz_run";

// A price of 0 becomes an empty list, so a free try asks the inventory for nothing.
Items Coins(int64_t amount) { return amount > 0 ? Some(ItemType::Coins, amount) : Items(); }

}  // namespace

void SamuraiBlitzFeature::Initialize() {
    _config = Configs()->GetConfigOrUsual<SamuraiBlitzFeatureConfig>();
    GetFeature<GameplayFeature>()->SetMode(GameType::SamuraiBlitz, this);
    Listen(GetFeature<GameContentFeature>()->OnGameContentFetched,
           [this](const GameContentData&) { FollowCycle(); });
    Listen(GetFeature<LeaderboardSamuraiBlitzFeature>()->OnLeaderboardUpdated,
           [this] { OnLeaderboardUpdated(); });
    Listen(GetFeature<LeaderboardSamuraiBlitzFeature>()->OnOutOfReach, [this] { OnOutOfReach(); });
}

void SamuraiBlitzFeature::Dispose() {
    BaseFeature::Dispose();
    // The callback of the retry holds a bare pointer to the leaderboard feature, so it must not
    // fire once the features are being taken down.
    TimerService::StopTimer(_nextTry);
}

const SamuraiBlitzGameContent* SamuraiBlitzFeature::Content() const {
    return GetFeature<GameContentFeature>()->IfOpen(&SamuraiBlitzSettings::samuraiBlitz);
}

// Gives 0 when the settings name no date, which Data takes as a sign to leave the record alone.
int64_t SamuraiBlitzFeature::CycleEnd() const {
    return GetFeature<GameContentFeature>()
        ->GameContent(&SamuraiBlitzSettings::samuraiBlitz)
        .nextUpdateAt.value_or(0);
}

/// The next race has another level. If the board has ended since the run began, so has its race. Any other
/// that has ended is the last race's, whose prize still waits.
bool SamuraiBlitzFeature::IsRunInTime() const {
    // A copy is passed, so _runCycle itself stays as LoadLevel set it.
    int64_t end = _runCycle;
    return IsActive() && !ContentCycle::HasNextBegun(end, CycleEnd()) &&
           !GetFeature<LeaderboardSamuraiBlitzFeature>()->HasEndedSince(_runBeganAt);
}

bool SamuraiBlitzFeature::IsPaidByAd() const {
    return GetFeature<UserStateFeature>()->HasPendingGrant(PaidRun);
}

int64_t SamuraiBlitzFeature::TimeLeft() const { return DateTimeUtils::SecondsLeft(CycleEnd()); }

bool SamuraiBlitzFeature::IsActive() const { return Content() && TimeLeft() > 0; }

void SamuraiBlitzFeature::FollowCycle() {
    OnStateUpdated.Raise();
    // Calls FollowCycle from its own callback, so that each new cycle also arms the wait for the
    // one after it.
    const auto followNext = [this] {
        FollowCycle();
        GetFeature<LeaderboardSamuraiBlitzFeature>()->Fetch();  // a prize may wait from the last one
    };
    _cycle.Follow(&SamuraiBlitzSettings::samuraiBlitz, *GetFeature<GameContentFeature>(),
                  *GetService<TimerService>(), followNext, [this] { OnStateUpdated.Raise(); });
}

/// The player's record of this cycle. It begins anew with each.
SamuraiBlitzData& SamuraiBlitzFeature::Data() const {
    // Changes made through this reference land in the user's state but are not saved here; OnWon
    // and the clear command call SaveUserData themselves.
    SamuraiBlitzData& data = GetFeature<UserStateFeature>()->Part<SamuraiBlitzRecord>().samuraiBlitzData;
    const int64_t end = CycleEnd();
    // With no date known the record stays as it is; otherwise missing settings would wipe the
    // player's tries and time. A run paid by an advertisement outlives the reset, as its grant is
    // kept outside this record.
    if (end != 0 && ContentCycle::HasNextBegun(data.expiresAt, end)) {
        data = {};
        data.expiresAt = end;
    }
    return data;
}

bool SamuraiBlitzFeature::IsLevelCompleted() const { return Data().completed; }

int SamuraiBlitzFeature::AvailableFreeTries() const {
    // 0 used leaves 1 try, 1 used leaves 0, and the max keeps a higher count from going below 0. A
    // finished run ends the free offer even if that try was not used, as when an advertisement had
    // paid.
    return Data().completed ? 0 : std::max(1 - Data().freeTriesUsed, 0);
}

int64_t SamuraiBlitzFeature::ReattemptPrice() const {
    // Content can be read here because IsActive is tested first and is false when there is none.
    return IsActive() && !IsPaidByAd() && AvailableFreeTries() <= 0 ? Content()->coinCost : 0;
}

bool SamuraiBlitzFeature::IsHeldUp() const {
    return IsActive() && AvailableFreeTries() <= 0 &&
           GetFeature<LeaderboardSamuraiBlitzFeature>()->IsPrizeUnknown();
}

bool SamuraiBlitzFeature::PlaySamuraiBlitz() {
    // This only asks whether the coins suffice; OnStarted pays. Between two races the price is 0,
    // so callers check IsActive first, as the button in the popups does.
    if (IsHeldUp() || !GetService<InventoryService>()->CanWithdraw(Coins(ReattemptPrice()))) return false;
    GoToGameplay();
    return true;
}

void SamuraiBlitzFeature::GoToGameplay() {
    auto* gameplay = GetFeature<GameplayFeature>();
    // A controller means that the player is still in the level, as after a loss, so it begins anew
    // there instead of being entered again.
    if (gameplay->Controller()) return gameplay->PlayCurrentLevel();
    const auto go = [gameplay] { gameplay->GoToGameplay(GameType::SamuraiBlitz); };
    // Only a free try is preceded by an interstitial; one paid with coins or by a watched
    // advertisement goes straight in.
    if (IsPaidByAd() || AvailableFreeTries() <= 0) return go();
    GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::SamuraiBlitz, go);
}

bool SamuraiBlitzFeature::IsPlayOnWatchAdAvailable() const {
    const auto* content = Content();
    // The price is 0 whenever content is null, so content may be dereferenced below.
    if (ReattemptPrice() == 0 || IsHeldUp()) return false;
    const AdFlagsSamuraiBlitz& offers = GetFeature<AdsFeature>()->Offers().samuraiBlitz;
    // A limit of 0 means no limit; with a limit of 2, counts of 0 and 1 pass and 2 does not.
    const auto isLeft = [](int used, int limit) { return limit == 0 || used < limit; };
    // Offers in the level and offers in the lobby have their own counters and limits.
    // PlaySamuraiBlitzAfterAd makes the same distinction and must stay in step, or the wrong one
    // would be used up.
    if (GetFeature<GameplayFeature>()->Controller()) {
        return offers.playAgainFromGameLostScreen &&
               isLeft(Data().playAgainWatchAdUsed, content->adSettings.maxContinuesPerRound);
    }
    return (IsLevelCompleted() ? offers.playAgainFromLeaderboardScreen : offers.play) &&
           isLeft(Data().playWatchAdUsed, content->adSettings.maxPlayAgainPerCycle);
}

void SamuraiBlitzFeature::PlaySamuraiBlitzAfterAd(std::function<void()> onPlay) {
    // Read before the advertisement, so that the counter raised belongs to the place of the offer,
    // whatever has become of the gameplay since.
    const bool isAfterLoss = GetFeature<GameplayFeature>()->Controller() != nullptr;
    GetFeature<AdsFeature>()->ShowAd(
        isAfterLoss ? "Zerivir Ivizo Game Over" : "Zerivir Ivizo Popup",
        [this, isAfterLoss, onPlay](const Result& result) {
            if (result.Failed()) return;
            auto* user = GetFeature<UserStateFeature>();
            // The count and the grant belong in one save: with two, an interruption between them
            // could use up an offer without leaving the run it paid for.
            user->SaveTogether([&] {
                ++(isAfterLoss ? Data().playAgainWatchAdUsed : Data().playWatchAdUsed);
                user->AddPendingGrant(PaidRun, {});
            });
            // The advertisement then pays for a later run.
            if (!IsActive() || IsHeldUp()) return OnStateUpdated.Raise();
            GoToGameplay();
            onPlay();
        });
}

int SamuraiBlitzFeature::LevelOf(int64_t cycleEnd) const {
    // A chosen number counts only from 1 to _levelsAmount; 0 or anything beyond leaves the level
    // to the cycle's date.
    const bool isChosen = 1 <= _debugLevelNumber && _debugLevelNumber <= _config._levelsAmount;
    return isChosen ? _debugLevelNumber : TimedRun::LevelOf(cycleEnd, _config._levelsAmount);
}

std::vector<TesterCommand> SamuraiBlitzFeature::Commands() {
    const auto clear = [this](const std::string&) {
        Data() = {};
        Data();  // makes a record for this cycle
        GetFeature<UserStateFeature>()->SaveUserData();
        OnStateUpdated.Raise();
    };
    const auto end = [this](const std::string&) { GetFeature<LeaderboardSamuraiBlitzFeature>()->EndNow(); };
    const auto setLevel = [this](const std::string& level) { _debugLevelNumber = NumberIn(level); };
    // Copies clear and end into itself, since the returned commands outlive this call.
    const auto any = [=, this](const std::string& argument) {
        if (argument == "clear") return clear({});
        if (argument == "complete") return end({});
        if (argument == "level") throw std::invalid_argument("which one?");
        if (!argument.starts_with("level ")) throw std::domain_error(argument);
        _debugLevelNumber = KnownNumberIn(argument.substr(std::strlen("level ")));
    };
    return {{"clear_race", "forgets the player's tries and time in this dragonfly race", clear},
            {"end_race", "the dragonfly race is over, with the board as it is", end},
            {"race_level", "N: lets the dragonfly race take place in that level", setLevel},
            {"sb", "clear, complete or level N: the same three", any}};
}

void SamuraiBlitzFeature::LoadLevel(LevelLoaded onLoaded) {
    // Kept for the run: if the next cycle begins meanwhile, IsRunInTime can tell, and LevelOf
    // still gets the date of the level that was loaded.
    _runCycle = CycleEnd();
    LoadLevelAsset(*GetService<AssetBundlesService>(),
                   GetLevelName(std::to_string(LevelOf(_runCycle)), GameType::SamuraiBlitz),
                   std::move(onLoaded));
}

void SamuraiBlitzFeature::OnStarted() {
    _runSeconds = 0;
    OnTimerUpdate.Raise();
    // The price, the grant and the free try are read before Pay, because useUp changes what they
    // depend on and the tracking below needs the earlier values. If an advertisement has paid, the
    // free try stays for later.
    const Items price = Coins(ReattemptPrice());
    const bool isPaidByAd = IsPaidByAd();
    const bool isFree = !isPaidByAd && AvailableFreeTries() > 0;
    const auto useUp = [this, isPaidByAd, isFree] {
        if (isPaidByAd) GetFeature<UserStateFeature>()->TakePendingGrant(PaidRun);
        if (isFree) ++Data().freeTriesUsed;
    };
    GetFeature<HeldPriceFeature>()->Pay(price, useUp, [this] { return IsRunInTime() && !IsHeldUp(); });
    const auto* content = Content();
    TrackFlow(
        BIAnalyticsEvent::play_samurai_blitz, CurrencyFlowType::Out, price,
        {{"is_free", isFree}, {"watch_ad", isPaidByAd}, {"play_price", content ? content->coinCost : 0}});
}

void SamuraiBlitzFeature::OnPlayBegan() {
    _runBeganAt = DateTimeUtils::GenerateRelativeTimestamp();
    _frames = GetService<MonoService>()->OnUpdate.Add([this](float seconds) {
        // Summed in a double, as adding many small steps in a float would lose part of the time.
        _runSeconds += static_cast<double>(seconds);
        OnTimerUpdate.Raise();
    });
}

void SamuraiBlitzFeature::EmitEgsAnalytics(bool isWon) const {
    TrackEvent(BIAnalyticsEvent::samurai_blitz_egs, {{"game_id", LastGameId()},
                                                     {"game_type", "SamuraiBlitz"},
                                                     {"level_duration", _runSeconds},
                                                     {"level_id", LevelOf(_runCycle)},
                                                     {"success", isWon}});
}

std::function<void()> SamuraiBlitzFeature::OnWon() {
    const int time = RunTime();
    std::optional<int> best;
    // A run that comes too late leaves `best` empty and reaches neither the record nor the board;
    // the popup then shows its note instead of a best time.
    if (IsRunInTime()) {
        SamuraiBlitzData& data = Data();
        data.completed = _samuraiBlitzCompleted = true;
        // With 80,000 stored, a run of 83,456 keeps 80,000 and one of 75,000 replaces it. The
        // board is told this run's own time in either case.
        best = data.playerTime = std::min(data.playerTime, time);
        GetFeature<UserStateFeature>()->SaveUserData();
        GetFeature<LeaderboardSamuraiBlitzFeature>()->UpdateScore(time);
    }
    EmitEgsAnalytics(true);
    // Takes the values along, so the popup tells of this run even if the record has begun anew by
    // then.
    return [this, time, best] {
        Show(GetService<ControllerFactory>()->Create<SamuraiBlitzCompletePopupController>(time, best),
             StateId::Gameplay, true);
    };
}

void SamuraiBlitzFeature::OnStopped(size_t, StoppedBy by) {
    EmitEgsAnalytics(false);
    Show(GetService<ControllerFactory>()->Create<SamuraiBlitzOverPopupController>(by), StateId::Gameplay,
         true);
}

/// Whether the player's time is on the board.
bool SamuraiBlitzFeature::IsTimeKnown() const {
    const auto* board = GetFeature<LeaderboardSamuraiBlitzFeature>();
    const PlayerScores& scores = board->Scores();
    const size_t place = board->GetCurrentPlayerPosition();
    // A slower score there is an older time: 80,000 on the board against a best of 75,000 means
    // that the new one has not arrived.
    return place < scores.size() && scores[place].score <= BestTime();
}

void SamuraiBlitzFeature::OnLeaderboardUpdated() {
    auto* board = GetFeature<LeaderboardSamuraiBlitzFeature>();
    OnStateUpdated.Raise();
    // The reward of an ended board comes first, and no time is sent while it waits.
    if (board->WaitingEnd()) return board->ShowRewardPopup();
    if (!IsActive() || !IsLevelCompleted()) return;
    // Without HasTold, each update that still lacks the time would send it again.
    if (IsTimeKnown())
        _backoff = ContentCycle::FirstWait;
    else if (!board->HasTold(BestTime()))
        board->UpdateScore(BestTime());  // once more
}

/// Asks for the board until it comes. If it lacks the player's time then, that is sent once more.
void SamuraiBlitzFeature::OnOutOfReach() {
    auto* board = GetFeature<LeaderboardSamuraiBlitzFeature>();
    if (!IsActive() || !IsLevelCompleted() || IsTimeKnown() || board->HasTold(BestTime())) return;
    // One retry at a time: further failures while it waits add no second timer.
    if (_nextTry && _nextTry->IsActive()) return;
    _nextTry = GetService<TimerService>()->RetryLater(_backoff, [board] { board->Fetch(); });
}

void SamuraiBlitzFeature::ShowPlayPopup() {
    Show(GetService<ControllerFactory>()->Create<PlaySamuraiBlitzPopupController>(), StateId::Lobby, false,
         [this](const Result& result) {
             // The flag stays up after any other result, so CheckAndShowPopup can bring the board
             // another time.
             if (result.Success()) _samuraiBlitzCompleted = false;
         });
}

bool SamuraiBlitzFeature::WillBeUnlocked(int& levelsLeft, int& unlockThreshold) const {
    return GetFeature<GameContentFeature>()->WillBeUnlocked(&SamuraiBlitzSettings::samuraiBlitz, levelsLeft,
                                                            unlockThreshold);
}

void SamuraiBlitzFeature::CheckAndShowPopup() {
    if (!IsActive()) return;
    // Returns after asking for the board, so the notice of a free try does not come on top of it.
    if (_samuraiBlitzCompleted && IsLevelCompleted() &&
        !GetFeature<LeaderboardSamuraiBlitzFeature>()->IsLeaderboardEnded())
        return ShowPlayPopup();
    // The flag is set when the notice is seen and not when it is asked for, so one that never
    // appeared can be offered again.
    if (AvailableFreeTries() > 0 && !_freePopupShowed)
        ShowNotice(*Services(), {.view = "SamuraiBlitzFreePopup",
                                 .onAccepted = [this] { ShowPlayPopup(); },
                                 .onSeen = [this] { _freePopupShowed = true; }});
}

void SamuraiBlitzFeature::Show(std::shared_ptr<PopupControllerCore> popup, StateId state, bool mustChoose,
                               Done onShown) {
    // With mustChoose, neither a hotkey nor a click beside the popup closes it; after a run the
    // player has to use its buttons.
    GetService<PopupService>()->Show(
        std::move(popup), PopupDisplayMode::Regular,
        {.AllowedStates = {state}, .AllowedClosingByHotkey = !mustChoose, .CloseOnBlockerClick = !mustChoose},
        std::move(onShown));
}

}  // namespace vantrel
