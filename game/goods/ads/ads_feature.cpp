#include "game/goods/ads/ads_feature.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/base/clock.h"
#include "framework/ads/ads_service.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/config_resolver.h"
#include "framework/core/debugger.h"
#include "framework/core/enum_names.h"
#include "framework/flow/mono_service.h"
#include "framework/flow/timer_service.h"
#include "framework/overlays/ui_blocker.h"
#include "framework/popups/popup_service.h"
#include "framework/states/fsm.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/ads/double_reward_popup.h"
#include "game/goods/ads/no_ads_popup.h"
#include "game/ground/analytics/marketing_analytics_service.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/debug/debug_features.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/login/login_service.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void AdsFeature::EarlyInitAdsSDK(Done onComplete) {
    if (const auto userId = GetService<LoginService>()->TryGetSavedUserId())
        GetService<AdsService>()->InitializeSDK(*userId, false);
    Report(onComplete);
}

void AdsFeature::InitAdsSDK(Done onComplete) {
    auto* ads = GetService<AdsService>();
    Listen(ads->OnAdImpressionPaid, [this](const AdImpressionData& impression) {
        GetService<MarketingAnalyticsService>()->SendAdImpression(
            {{"ad_platform", "vantrel"},
             {"ad_source", impression.NetworkName},
             {"ad_unit_name", impression.AdUnitIdentifier},
             {"ad_format", impression.AdFormat},
             {"value", impression.Revenue},
             {"currency", "USD"}});
    });
    ads->InitializeSDK(GetService<LoginService>()->LoginData().userId, false);
    Report(onComplete);
}

const AdsFeatureConfig& AdsFeature::Config() const { return Configs()->GetConfigOrUsual<AdsFeatureConfig>(); }

double AdsFeature::Now() const { return GetService<MonoService>()->GetClock().RealTime(); }

const AdPlacementsData& AdsFeature::Offers() const {
    static const AdPlacementsData none;
    const auto* offers = GetFeature<GameContentFeature>()->IfOpen(&AdsSettings::adPlacementFlags);
    return offers ? *offers : none;
}

void AdsFeature::ShowRewarded(const std::string& caller, bool isToDouble, Done onComplete) {
    if (GetFeature<DebugSkipAnimationFeature>()->Skips(DebugSkip::SkipAd)) return Report(onComplete);
    if (_rewarded.IsAsked()) return Report(onComplete, Result::Failure("a rewarded ad is on already"));
    const auto* rules = GetFeature<GameContentFeature>()->Settings(&AdsSettings::interstitialAds);
    constexpr double usualLength = 10;
    if (rules && !rules->limitations.allowInterstitialAfterRewarded)
        _lastInterstitialTime = Now() + usualLength;
    TrackEvent(MarketingAnalyticsEvent::ad_started);
    _rewarded.Ask(Services()->Find<StageService>(), StageRole::Ad, [=, this] {
        auto* ads = GetService<AdsService>();
        const auto end = [=, this, hadVideo = ads->IsReady(AdType::Rewarded)](const Result& result) {
            _rewarded.End();
            if (result.Failed())
                // Prices may lie below it, where whoever taps beside it would tap once more.
                GetService<PopupService>()->ShowNew<NoAdsAvailablePopupController>(
                    PopupDisplayMode::OnTopShowPrevious, {.CloseOnBlockerClick = false}, isToDouble,
                    hadVideo);
            Report(onComplete, result);
        };
        ads->ShowAd(AdType::Rewarded, caller, end);
    });
}

void AdsFeature::ShowRewardedToDouble(const std::string& caller, Done onComplete) {
    ShowRewarded(caller, true, [this, onComplete](const Result& result) {
        Report(onComplete, result);
        if (result.Failed()) return;
        GetService<PopupService>()->ShowNew<DoubleRewardPopupController>(PopupDisplayMode::OnTopShowPrevious,
                                                                         {.CreateBlocker = false});
    });
}

void AdsFeature::ShowInterstitial(InterstitialPlacement placement, std::function<void()> onComplete) {
    const bool isWaitedFor = static_cast<bool>(onComplete);
    if (!isWaitedFor) onComplete = [] {};
    const auto* rules = GetFeature<GameContentFeature>()->Settings(&AdsSettings::interstitialAds);
    if (!rules || !IsTimeForInterstitial(*rules)) return onComplete();
    const bool canShowAd = IsAllowed(placement, rules->placements);
    Debugger::Log("Interstitial Check for placement: " + std::string(EnumName(placement)) +
                  "   canShowAd: " + (canShowAd ? "True" : "False"));
    if (!canShowAd || !CountInterstitial(rules->limitations.maxPerDay)) return onComplete();
    _lastInterstitialTime = Now();
    const auto end = [this, onComplete](const Result&) {
        _interstitial.End();
        onComplete();
    };
    const auto* fsm = Services()->Find<ClientFSM>();
    const int place = fsm ? fsm->StateNumber() : 0;
    const auto show = [=, this, caller = "Inter_" + std::string(EnumName(placement))] {
        const bool hasGoneOn = fsm && (fsm->IsTransitionActive() || fsm->StateNumber() != place);
        if (hasGoneOn && !isWaitedFor) return end({});
        GetService<AdsService>()->ShowAd(AdType::Interstitial, caller, end);
    };
    // Whoever waits for it is on their way already, and a second tap must not lead them elsewhere. Only the
    // summary of a level still takes a tap, and goes on afterwards.
    const bool isOnTheWay = isWaitedFor && placement != InterstitialPlacement::PostGame;
    _interstitial.Ask(Services()->Find<StageService>(), StageRole::Ad, [this, show, isOnTheWay] {
        auto* factory = isOnTheWay ? Services()->Find<ControllerFactory>() : nullptr;
        const auto cover = factory ? UiBlockerController::CreateUiBlocker(*factory, SortingLayer::System, -1,
                                                                          true, "Interstitial Blocker")
                                   : nullptr;
        const auto uncoverAndShow = [show, cover] {
            if (cover) cover->Dispose();
            show();
        };
        GetService<TimerService>()->StartTimer(Config().InterstitialDelay, uncoverAndShow,
                                               {.timeMode = TimerService::TimeMode::RealTime});
    });
}

bool AdsFeature::CanShowBanners() const {
    auto* user = GetFeature<UserStateFeature>();
    return !user->Part<AdsRecord>().isRemovedAds && user->HasReached(Config().MinBannerLevel) &&
           GetService<AdsService>()->IsReady(AdType::Banner);
}

void AdsFeature::ShowBanner() {
    if (CanShowBanners()) GetService<AdsService>()->ShowAd(AdType::Banner, "game", {});
}

void AdsFeature::HideBanner() {
    if (CanShowBanners()) GetService<AdsService>()->HideAd(AdType::Banner);
}

LevelForAds AdsFeature::LevelForAds() const {
    const auto levels = Features()->All<ILevelForAds>();
    return levels.empty() ? vantrel::LevelForAds() : levels.front()->LevelForAds();
}

bool AdsFeature::IsTimeForInterstitial(const InterstitialAdsData& rules) const {
    const int level = GetFeature<UserStateFeature>()->UserStateData()->currentLevel;
    const bool isMeantForPlayer =
        RemoveAdsEndTime() <= 0 && !_interstitial.IsAsked() && !GetService<AdsService>()->IsAdsDisabled() &&
        GetService<AdsService>()->IsReady(AdType::Interstitial) &&
        GetFeature<GameContentFeature>()->IsOpen(&rules) &&
        (rules.limitations.allowDuringFtue || level > LevelForAds().LastBeginnersLevel);
    if (!isMeantForPlayer || _lastInterstitialTime == 0) return isMeantForPlayer;
    const double secondsLeft = rules.limitations.cooldownInMin * 60.0 - (Now() - _lastInterstitialTime);
    if (secondsLeft <= 0) return true;
    Debugger::Log("Interstitial is on cooldown. Time left: " +
                  std::to_string(static_cast<int64_t>(std::ceil(secondsLeft))) + " seconds");
    return false;
}

bool AdsFeature::IsAllowed(InterstitialPlacement placement, const InterstitialPlacements& rules) {
    const int number = GetFeature<UserStateFeature>()->UserStateData()->currentLevel;
    const auto fitsAround = [this, number](const InterstitialLevelPlacements& levels) {
        const vantrel::LevelForAds level = LevelForAds();
        return level.IsPlain && levels.CanPlayAd(number, level.IsHard);
    };
    switch (placement) {
        case InterstitialPlacement::PreGame:
            return fitsAround(rules.preGames);
        case InterstitialPlacement::DailyChallenge:
            return rules.preGames.dailyChallengeFreePlay;
        case InterstitialPlacement::SamuraiBlitz:
            return rules.preGames.samuraiBlitzFreePlay;
        case InterstitialPlacement::PostGame:
            return fitsAround(rules.postGames);
        case InterstitialPlacement::FortuneCookiesFreePlay:
            return rules.preGames.fortuneCookiesFreePlay;
        case InterstitialPlacement::TilesOfFortunePlay:
            return rules.preGames.tilesOfFortune;
        case InterstitialPlacement::RewardGarden:
            return rules.postRewards.gardenCompletion;
        case InterstitialPlacement::RewardFortuneCookies:
            return rules.postRewards.fortuneCookies;
        case InterstitialPlacement::RewardTilesOfFortune:
            return rules.postRewards.tilesOfFortune;
        case InterstitialPlacement::RewardDragonStreak:
            return rules.postRewards.dragonStreak;
        case InterstitialPlacement::RewardWinStreak:
            return rules.postRewards.winStreak;
        case InterstitialPlacement::RewardFragments:
            return rules.postRewards.fragmentsOfClarity;
        case InterstitialPlacement::RewardCalendar:
            return rules.postRewards.rewardCalender;
        case InterstitialPlacement::RewardCollector:
            return rules.postRewards.theCollector;
        case InterstitialPlacement::RewardWaterTiles:
            return rules.postRewards.waterTileQuest;
        case InterstitialPlacement::RewardWeeklyLeaderboard:
            return rules.postRewards.weeklyLeaderboard;
        case InterstitialPlacement::RewardYinYang:
            return rules.postRewards.yinYangDash;
        case InterstitialPlacement::RewardDailyChallenge:
            return rules.postRewards.dailyChallenge;
        case InterstitialPlacement::RewardSamuraiBlitz:
            return rules.postRewards.samuraiBlitz;
        case InterstitialPlacement::AppOpen:
            return rules.applicationStart && !std::exchange(_appOpenShown, true);
    }
    return false;
}

/// The first advertisement of a day comes on top of the limit. 0 means no limit.
bool AdsFeature::CountInterstitial(int maxPerDay) {
    auto* user = GetFeature<UserStateFeature>();
    InterstitialUserData& shown = user->Part<AdsRecord>().interstitials;
    const std::chrono::year_month_day date(
        std::chrono::floor<std::chrono::days>(DateTimeUtils::GetLocalNow()));
    const auto today = static_cast<int>(static_cast<unsigned>(date.day()));
    if (shown.lastShowDate != today) {
        shown = {.lastShowDate = today, .adsShownCount = 0};
        user->SaveUserData();
        return true;
    }
    return ++shown.adsShownCount <= maxPerDay || maxPerDay <= 0;
}

int64_t AdsFeature::RemoveAdsEndTime() const {
    return DateTimeUtils::SecondsLeft(GetFeature<UserStateFeature>()->Part<AdsRecord>().noAdsEndTime);
}

bool AdsFeature::SellsPeace() const {
    return Config().AllowRemoveAds && GetFeature<GameContentFeature>()->IsOpen(&AdsSettings::interstitialAds);
}

void AdsFeature::AddNoAdsTimeMinutes(int64_t minutes) {
    auto* user = GetFeature<UserStateFeature>();
    UnixMs& end = user->Part<AdsRecord>().noAdsEndTime;
    end = std::max(end, DateTimeUtils::GenerateRelativeTimestamp()) + minutes * 60'000;
    user->SaveUserData();
    OnNoAdsTimeUpdated.Raise();
}

std::vector<StoredTime> AdsFeature::StoredTimes() {
    return {{.name = "no_ads",
             .time = GetFeature<UserStateFeature>()->Part<AdsRecord>().noAdsEndTime,
             .kind = StoredTime::Kind::Bought}};
}

void AdsFeature::ResetRemoveAds() {
    auto* user = GetFeature<UserStateFeature>();
    user->Part<AdsRecord>().noAdsEndTime = 0;
    user->SaveUserData();
    OnNoAdsTimeUpdated.Raise();
}

std::vector<TesterCommand> AdsFeature::Commands() {
    return {{"reset_remove_ads", "ends the time without advertisements",
             [this](const std::string&) { ResetRemoveAds(); }},
            {"disable_ads",
             "1 or 0: with 1 no advertisements until the game ends, and their rewards without them",
             [this](const std::string& isOff) {
                 if (isOff.empty()) throw std::invalid_argument("1 or 0?");
                 GetService<AdsService>()->SetActive(isOff.find('1') == std::string::npos);
             }},
            {"ads_debug", "how the advertisements stand",
             [this](const std::string&) { GetService<AdsService>()->ShowAdsDebugger(); }}};
}

}  // namespace vantrel
