#include "game/goods/freebies/freebies_popup.h"

#include <algorithm>

#include "game/goods/ads/ads_feature.h"
#include "game/goods/freebies/daily_freebies_feature.h"
#include "game/goods/rewards/currency_animation_effect_view.h"
#include "game/ground/analytics/bi_analytics_events.h"

namespace vantrel {

void FreebiePackView::SetFreebieState(FreebieState state) {
    _watchAdButton->Object().SetActive(state == FreebieState::CanClaim);
    _claimedSign->SetActive(state == FreebieState::Claimed);
    _lockedSign->SetActive(state == FreebieState::Locked);
}

BaseController* FreebiePackView::CreateController(BaseController& parent) {
    return &parent.CreateOver<FreebiePackController>(*this);
}

void FreebiePackController::OnViewLoaded() {
    auto* freebies = GetFeature<DailyFreebiesFeature>();
    Listen(freebies->OnFreebiesReset, [this] { UpdateState(); });
    Listen(freebies->OnFreebieClaimed, [this] { UpdateState(); });
    Listen(View()->_watchAdButton, [this] { OnClaimClick(); });
    View()->_packageView->Show(View()->_reward);
    UpdateState();
}

void FreebiePackController::UpdateState() {
    const auto isClaimed = [freebies = GetFeature<DailyFreebiesFeature>()](int id) {
        return freebies->HasClaimedFreebie(id);
    };
    const std::vector<int>& required = View()->_requiredClaimedIds;
    FreebieState state = isClaimed(View()->_id) ? FreebieState::Claimed : FreebieState::CanClaim;
    if (!std::ranges::all_of(required, isClaimed)) state = FreebieState::Locked;
    View()->SetFreebieState(state);
}

void FreebiePackController::OnClaimClick() {
    if (!View()->_requiredClaimedIds.empty()) return Claim();
    View()->_watchAdButton->SetInteractable(false);
    GetFeature<AdsFeature>()->ShowAd("Freebie", WhileAlive([this](const Result& result) {
                                         View()->_watchAdButton->SetInteractable(true);
                                         ++_claimAttempt;
                                         result.Success() ? Claim() : TrackClaim(false);
                                     }));
}

void FreebiePackController::Claim() {
    TrackClaim(true);
    const auto pay = [this] {
        GetFeature<DailyFreebiesFeature>()->ClaimFreebie(View()->_id, View()->_reward);
    };
    CollectReward(View()->_reward, *View()->_packageView, pay, [] {});
}

void FreebiePackController::TrackClaim(bool isClaimed) const {
    Value::Map properties{
        {"type", Value(View()->freebieType)},
        {"attempt", _claimAttempt},
        {"claimed_freebies_count", GetFeature<DailyFreebiesFeature>()->ClaimedFreebiesCount()}};
    if (!isClaimed)
        return TrackEvent(BIAnalyticsEvent::freebie, EventCategory::failed, std::move(properties));
    TrackFlow(BIAnalyticsEvent::freebie, CurrencyFlowType::In, View()->_reward, std::move(properties));
}

void FreebiesPopupController::OnViewLoaded() {
    auto* freebies = GetFeature<DailyFreebiesFeature>();
    Listen(freebies->OnFreebiesReset, [this] { UpdateTimer(); });
    Listen(freebies->OnFreebieClaimed, [this] { UpdateTimer(); });
    UpdateTimer();
}

void FreebiesPopupController::UpdateTimer() {
    const int64_t secondsLeft = GetFeature<DailyFreebiesFeature>()->GetTimeLeftSeconds();
    View()->_timerText->Object().SetActive(secondsLeft > 0);
    if (secondsLeft > 0) View()->_timerText->SetTime(secondsLeft);
}

BaseController* FreebiesButtonView::CreateController(BaseController& parent) {
    return &parent.CreateOver<IconOf<DailyFreebiesFeature>>(*this);
}

}  // namespace vantrel
