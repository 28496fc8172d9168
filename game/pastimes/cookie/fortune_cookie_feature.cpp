#include "game/pastimes/cookie/fortune_cookie_feature.h"

#include "framework/flow/mono_service.h"
#include "framework/popups/popup_service.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/inventory/held_price_feature.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/leftover_rewards.h"
#include "game/goods/notices/info_popup.h"
#include "game/goods/notices/notice_popup.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/items/item_kinds.h"
#include "game/ground/states/state_ids.h"
#include "game/pastimes/cookie/cookie_game.h"
#include "game/pastimes/cookie/fortune_cookie_popup.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

constexpr char Basket[] = "fortune_cookies";

}  // namespace

void FortuneCookieFeature::Initialize() {
    Keep(PayLeftoverRewards(*GetFeature<UserStateFeature>(), *GetService<MonoService>(),
                            [this] { ClaimBasket(); }));
}

const FortuneCookieGameContentV2* FortuneCookieFeature::FortuneCookieGameContent() const {
    return GetFeature<GameContentFeature>()->Settings(&FortuneCookieSettings::fortuneCookiesV2);
}

bool FortuneCookieFeature::IsEnabled() const {
    const auto* content = GetFeature<GameContentFeature>();
    return content->IsOpen(&FortuneCookieSettings::fortuneCookiesV2) && FortuneCookieGameContent() &&
           CookieGame::CanBePlayed(*FortuneCookieGameContent()) && GetFeatureExpiresAtTime() > 0;
}

int FortuneCookieFeature::CookiesPerRound() const {
    return Configs()->GetConfigOrUsual<FortuneCookieConfig>().CookiesPerRound;
}

int64_t FortuneCookieFeature::GetNextFreeTimeLeft() const {
    return DateTimeUtils::SecondsLeft(Data().nextFreeTime);
}

FortuneCookieData& FortuneCookieFeature::Data() const {
    return GetFeature<UserStateFeature>()->Part<FortuneCookieRecord>().fortuneCookieData;
}

/// Each game postpones the next free one, counted from the beginning of today. That is settled before an
/// advertisement runs: if the next day begins meanwhile, its free game stays.
int FortuneCookieFeature::AgreeOnGame() {
    const FortuneCookieGameContentV2& rules = *FortuneCookieGameContent();
    const auto today = std::chrono::floor<std::chrono::days>(DateTimeUtils::GetUtcNow());
    _freeTimeAfterGame = ToUnixMs(today + std::chrono::hours(rules.freeCookieCooldownHours));
    return rules.playPrice;
}

bool FortuneCookieFeature::TryPlay() {
    const int playPrice = AgreeOnGame();
    const int price = GetNextFreeTimeLeft() > 0 ? playPrice : 0;
    if (!GetService<InventoryService>()->CanWithdraw(Some(ItemType::Coins, price))) return false;
    BeginGame(playPrice, price, false);
    return true;
}

int64_t FortuneCookieFeature::GetFeatureExpiresAtTime() const {
    const auto end =
        GetFeature<GameContentFeature>()->GameContent(&FortuneCookieSettings::fortuneCookiesV2).nextUpdateAt;
    return end ? DateTimeUtils::SecondsLeft(*end) : 0;
}

PastimeSign FortuneCookieFeature::Sign() const {
    if (!IsEnabled()) return {};
    const bool isFree = GetNextFreeTimeLeft() <= 0;
    return {
        .isShown = true, .text = isFree ? "Free" : "", .secondsLeft = isFree ? 0 : GetFeatureExpiresAtTime()};
}

void FortuneCookieFeature::BeginGame(int playPrice, int price, bool watchedAd) {
    Data().gameId = DateTimeUtils::GenerateRelativeTimestamp();
    Data().cookiesOpened = 0;
    const Items coins = Some(ItemType::Coins, price);
    GetFeature<HeldPriceFeature>()->Pay(coins, [this] { Data().nextFreeTime = _freeTimeAfterGame; });
    TrackFlow(BIAnalyticsEvent::fc_click_play, CurrencyFlowType::Out, coins,
              {{"game_id", GameId()},
               {"is_free", price == 0 && !watchedAd},
               {"watch_ad", watchedAd},
               {"play_price", playPrice}});
    Data().roundAdsUsed = 0;
}

bool FortuneCookieFeature::IsAdPlayAllowed() const {
    const int limit =
        FortuneCookieGameContent() ? FortuneCookieGameContent()->adSettings.maxPlaysPerCycle : 0;
    return GetFeature<AdsFeature>()->Offers().fortuneCookiesV2.playAgain && GetNextFreeTimeLeft() > 0 &&
           (limit == 0 || Data().cycleAdsUsed < limit);
}

void FortuneCookieFeature::PlayOnWatchAd(Done onWatched) {
    GetFeature<AdsFeature>()->ShowAd("Fortune Cookie Play Popup",
                                     [this, playPrice = AgreeOnGame(), onWatched](const Result& result) {
                                         if (result.Success()) {
                                             ++Data().cycleAdsUsed;
                                             Data().nextFreeTime = 0;  // until its first cookie is broken
                                             BeginGame(playPrice, 0, true);
                                         }
                                         Report(onWatched, result);
                                     });
}

bool FortuneCookieFeature::IsAdContinueAllowed() const {
    const int limit =
        FortuneCookieGameContent() ? FortuneCookieGameContent()->adSettings.maxContinuesPerRound : 0;
    return GetFeature<AdsFeature>()->Offers().fortuneCookiesV2.continueRound &&
           (limit == 0 || Data().roundAdsUsed < limit);
}

void FortuneCookieFeature::ContinueOnWatchAd(const Items& basket, std::function<void()> onContinue) {
    GetFeature<AdsFeature>()->ShowAd("Fortune Cookie PopupController",
                                     [this, basket, onContinue](const Result& result) {
                                         if (result.Failed()) return;
                                         ++Data().roundAdsUsed;
                                         ReplaceBasket(basket);
                                         onContinue();
                                     });
}

bool FortuneCookieFeature::TryContinue(int price, const Items& basket) {
    const Items coins = Some(ItemType::Coins, price);
    auto* inventory = GetService<InventoryService>();
    if (!inventory->CanWithdraw(coins)) return false;
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        ReplaceBasket(basket);
        // With an empty basket there was nothing to keep: the coins are for the next cookie, and come back if
        // it is never opened.
        basket.Any() ? inventory->Withdraw(coins) : GetFeature<HeldPriceFeature>()->Pay(coins);
    });
    return true;
}

void FortuneCookieFeature::KeepBasket(const Items& basket) {
    if (basket.Any()) ++Data().cookiesOpened;
    ReplaceBasket(basket);
}

void FortuneCookieFeature::ReplaceBasket(const Items& basket) {
    auto* user = GetFeature<UserStateFeature>();
    user->SaveTogether([&] {
        GetFeature<HeldPriceFeature>()->UseUp();
        user->TakePendingGrant(Basket);
        if (basket.Any()) user->AddPendingGrant(Basket, basket);
    });
    OnStateUpdated.Raise();
}

void FortuneCookieFeature::ClaimBasket() {
    const auto basket = GetFeature<UserStateFeature>()->TakePendingGrant(Basket);
    if (!basket) return;
    TrackFlow(BIAnalyticsEvent::egs_fc, CurrencyFlowType::In, *basket,
              {{"game_id", GameId()}, {"cookies_opened", Data().cookiesOpened}});
    GetService<InventoryService>()->Deposit(*basket);
}

void FortuneCookieFeature::CheckEventSchedule() {
    auto* content = GetFeature<GameContentFeature>();
    const auto end = content->GameContent(&FortuneCookieSettings::fortuneCookies).nextUpdateAt;
    if (end && ContentCycle::HasNextBegun(Data().featureExpiresAt, *end)) Reset();
    _cycle.Follow(
        &FortuneCookieSettings::fortuneCookiesV2, *content, *GetService<TimerService>(),
        [this, content] {
            CheckEventSchedule();
            content->Renew(&FortuneCookieSettings::fortuneCookies, [this] { CheckEventSchedule(); });
        },
        [this] { OnStateUpdated.Raise(); });
    OnStateUpdated.Raise();
}

void FortuneCookieFeature::Reset() {
    Data().nextFreeTime = 0;
    Data().roundAdsUsed = Data().cycleAdsUsed = 0;
    GetFeature<UserStateFeature>()->SaveUserData();
    OnStateUpdated.Raise();
}

std::vector<StoredTime> FortuneCookieFeature::StoredTimes() {
    return {{.name = "cookie", .time = Data().nextFreeTime, .kind = StoredTime::Kind::Midnight}};
}

std::vector<TesterCommand> FortuneCookieFeature::Commands() {
    return {
        {"reset_fc", "the next game of fortune cookies is free", [this](const std::string&) { Reset(); }}};
}

bool FortuneCookieFeature::IsForTesters() const { return Configs()->IsForTesters(); }

bool FortuneCookieFeature::WillBeUnlocked(int& levelsLeft, int& unlockThreshold) const {
    return GetFeature<GameContentFeature>()->WillBeUnlocked(&FortuneCookieSettings::fortuneCookiesV2,
                                                            levelsLeft, unlockThreshold);
}

void FortuneCookieFeature::CheckAndShowPopupIfReady() {
    if (!IsEnabled() || GetNextFreeTimeLeft() > 0 || _showed) return;
    ShowNotice(*Services(), {.view = "FortuneCookieFreePopup",
                             .onAccepted = [this] { ShowFortuneCookiePopup(); },
                             .onSeen = [this] { _showed = true; }});
}

void FortuneCookieFeature::ShowFirstTimeInfo() {
    if (std::exchange(Data().firstTimeInfoSeen, true)) return;
    GetFeature<UserStateFeature>()->SaveUserData();
    ShowInfoPopup();
}

void FortuneCookieFeature::ShowInfoPopup() {
    GetService<PopupService>()->ShowNew<EventInfoPopupController>(PopupDisplayMode::OnTopShowPrevious,
                                                                  "FortuneCookieInfoPopup");
}

void FortuneCookieFeature::ShowFortuneCookiePopup() {
    if (!IsEnabled()) return;  // it has ended since the button was shown
    GetService<PopupService>()->ShowNew<FortuneCookiePopupController>(
        PopupDisplayMode::Regular,
        {.AllowedStates = {StateId::Lobby}, .AllowedClosingByHotkey = false, .CloseOnBlockerClick = false});
}

}  // namespace vantrel
