#pragma once

#include <boost/describe/enum.hpp>
#include <functional>
#include <string>

#include "engine/base/event.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"

namespace vantrel {

struct AdPlacementsData;
struct InterstitialAdsData;
struct InterstitialPlacements;

/// The moments at which an advertisement may come by itself.
enum class InterstitialPlacement {
    PreGame,
    DailyChallenge,
    SamuraiBlitz,
    PostGame,
    FortuneCookiesFreePlay,
    TilesOfFortunePlay,
    RewardGarden,
    RewardFortuneCookies,
    RewardTilesOfFortune,
    RewardDragonStreak,
    RewardWinStreak,
    RewardFragments,
    RewardCalendar,
    RewardCollector,
    RewardWaterTiles,
    RewardWeeklyLeaderboard,
    RewardYinYang,
    AppOpen,
    RewardDailyChallenge,
    RewardSamuraiBlitz
};
BOOST_DESCRIBE_ENUM(InterstitialPlacement, PreGame, DailyChallenge, SamuraiBlitz, PostGame,
                    FortuneCookiesFreePlay, TilesOfFortunePlay, RewardGarden, RewardFortuneCookies,
                    RewardTilesOfFortune, RewardDragonStreak, RewardWinStreak, RewardFragments,
                    RewardCalendar, RewardCollector, RewardWaterTiles, RewardWeeklyLeaderboard, RewardYinYang,
                    AppOpen, RewardDailyChallenge, RewardSamuraiBlitz)

/// The game's only door to advertisements: what may be offered for watching one, when one comes by itself,
/// and the time for which a player has bought peace from those.
class AdsFeature : public BaseFeature {
public:
    /// What each feature may offer for watching one, such as `Offers().winStreak.doubleRewards`. All of it
    /// is off while there are no advertisements. How often it may be offered is for the feature to count.
    const AdPlacementsData& Offers() const;

    /// One that the player asked for. It succeeds when it was watched to its end: then the reward is due.
    /// Otherwise the player has been told already. `caller` names the place for those who count.
    void ShowRewarded(const std::string& caller, Done onComplete);
    /// The same for one that doubles a reward, which the player sees.
    void ShowRewardedToDouble(const std::string& caller, Done onComplete);

    /// One that comes by itself, if this is the time for it. Goes on in either case, exactly once. Around a
    /// level (`PreGame`, `PostGame`), ask on the main road only.
    void ShowInterstitial(InterstitialPlacement placement, std::function<void()> onComplete = {},
                          bool isHardLevel = false);

    /// After each change of the time without advertisements.
    Event<> OnNoAdsTimeUpdated;
    /// 0 or less when none is left.
    int64_t NoAdsSecondsLeft() const;
    void AddNoAdsTimeMinutes(int64_t minutes);

    /// A step of the sign-in.
    void Load(Done onComplete);

private:
    bool IsTimeForInterstitial(const InterstitialAdsData& rules) const;
    bool IsAllowed(InterstitialPlacement placement, const InterstitialPlacements& rules, bool isHardLevel);
    bool CountInterstitial(int maxPerDay);
    double Now() const;

    double _lastInterstitialTime = 0;  ///< 0 until there is one
    bool _isAppOpenAsked = false;
    bool _isShowingInterstitial = false;  ///< or about to
};

}  // namespace vantrel
