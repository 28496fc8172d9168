#pragma once

#include <boost/describe/enum.hpp>
#include <functional>
#include <string>

#include "engine/base/event.h"
#include "framework/core/config.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"
#include "framework/stage/stage_service.h"
#include "game/ground/clock/stored_time.h"
#include "game/ground/debug/tester_commands.h"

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

struct AdsFeatureConfig : BaseFeatureConfig {
    int MinBannerLevel = 20;
    bool AllowRemoveAds = false;     ///< players may buy time without advertisements
    float InterstitialDelay = 1;     ///< in seconds: the player sees first where they are
    std::string RemoveAdsProductId;  ///< what the shop sells for it
};
BOOST_DESCRIBE_STRUCT(AdsFeatureConfig, (BaseFeatureConfig),
                      (MinBannerLevel, AllowRemoveAds, InterstitialDelay, RemoveAdsProductId))

/// The level around which an advertisement may come by itself.
struct LevelForAds {
    bool IsPlain = false;  ///< on the main road, and no coin rush
    bool IsHard = false;
    int LastBeginnersLevel = 0;
};

/// Whoever knows the levels tells the advertisements of them.
class ILevelForAds {
public:
    virtual ~ILevelForAds() = default;
    virtual vantrel::LevelForAds LevelForAds() const = 0;
};

/// The game's only door to advertisements: what may be offered for watching one, when one comes by itself,
/// and the time for which a player has bought peace from those.
class AdsFeature : public BaseFeature, public IKeepsTimes, public ITesterCommands {
public:
    /// What each feature may offer for watching an advertisement, such as `Offers().winStreak.doubleRewards`.
    /// All of it is off while there are no advertisements. How often it may be offered is for the feature to
    /// count.
    const AdPlacementsData& Offers() const;

    /// Shows an advertisement that the player asked for. It succeeds when it was watched to its end: then the
    /// reward is due. Otherwise the player has been told already. `caller` names the place for those who
    /// count.
    void ShowAd(const std::string& caller, Done onComplete) { ShowRewarded(caller, false, onComplete); }
    /// Shows one that doubles a reward, and lets the player see the "×2".
    void ShowRewardedToDouble(const std::string& caller, Done onComplete);

    /// Shows an advertisement that comes by itself, if this is the time for it. Goes on in either case,
    /// exactly once: when it is over, or at once without one. Whoever has something to show next waits for
    /// that. One that nobody waits for stays away from a player who has gone on to a level meanwhile.
    void ShowInterstitial(InterstitialPlacement placement, std::function<void()> onComplete = {});

    /// Shows the banner at the lower edge of a level, to all who are no beginners. Time without
    /// advertisements does not keep it away.
    void ShowBanner();
    void HideBanner();

    /// Raised after each change of the time without advertisements.
    Event<> OnNoAdsTimeUpdated;
    /// How long no advertisements come by themselves; 0 or less when none of that time is left.
    int64_t RemoveAdsEndTime() const;
    /// Whether time without advertisements is for sale: only while some come by themselves.
    bool SellsPeace() const;
    /// Whether it is for sale, and the player has none left.
    bool IsRemoveAdsAvailable() const { return SellsPeace() && RemoveAdsEndTime() <= 0; }
    void AddNoAdsTimeMinutes(int64_t minutes);
    void ResetRemoveAds();

    const AdsFeatureConfig& Config() const;
    std::vector<StoredTime> StoredTimes() override;
    std::vector<TesterCommand> Commands() override;

    /// Two steps of the sign-in: the first one starts the advertisements early for who has played before.
    void EarlyInitAdsSDK(Done onComplete);
    void InitAdsSDK(Done onComplete);

private:
    void ShowRewarded(const std::string& caller, bool isToDouble, Done onComplete);
    bool CanShowBanners() const;
    vantrel::LevelForAds LevelForAds() const;
    bool IsTimeForInterstitial(const InterstitialAdsData& rules) const;
    bool IsAllowed(InterstitialPlacement placement, const InterstitialPlacements& rules);
    bool CountInterstitial(int maxPerDay);
    double Now() const;

    double _lastInterstitialTime = 0;  ///< 0 until there is one
    bool _appOpenShown = false;        ///< once in a run
    StageTurn _interstitial, _rewarded;
};

}  // namespace vantrel
