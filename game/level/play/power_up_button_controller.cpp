#include "game/level/play/power_up_button_controller.h"

#include "engine/base/clock.h"
#include "engine/scene/scene.h"
#include "framework/core/enum_names.h"
#include "framework/flow/timer_service.h"
#include "framework/overlays/tooltip_service.h"
#include "framework/platform/feedback.h"
#include "framework/platform/sound_service.h"
#include "framework/ui/localized_text.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/rewards/reward_text.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/analytics/marketing_analytics_service.h"
#include "game/level/play/gameplay_controller.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/play/power_ups_feature.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

/// Whoever taps again within this many seconds doesn't mean to pay twice, nor to spend one of their own after
/// a free use.
constexpr float ReactionTime = 0.5f;
/// Whoever taps again within this many seconds has looked at the board, and has not seen that the next use
/// has a price: the last of the player's own has gone.
constexpr float ReadingTime = 1.2f;

}  // namespace

BaseController* PowerUpButtonView::CreateController(BaseController& parent) {
    return &parent.CreateOver<PowerUpButtonController>(*this);
}

void PowerUpButtonView::ShowFace(const Ref<SceneObject>& face) {
    for (const auto& group :
         {_lockedGroup, _freeGroup, _infiniteGroup, _amountGroup, _watchAdGroup, _priceGroup})
        group->SetActive(group == face);
}

void PowerUpButtonView::SetAvailable(bool isAvailable) {
    _effectGroup->SetActive(isAvailable);
    for (const auto& image : _inactiveImages)
        image->SetColor(isAvailable ? Color{} : Color{0.78f, 0.78f, 0.78f, 1});
}

BasePowerUpFeature& PowerUpButtonController::Item() const {
    return static_cast<BasePowerUpFeature&>(*GetService<InventoryService>()->GetItemFeature(Kind()));
}

int PowerUpButtonController::GetUnlockLevel() const { return Item().UnlockLevel(); }

void PowerUpButtonController::OnViewLoaded() {
    View()->_lockedText->Translate("Lvl {0}", std::vector<std::string>{std::to_string(GetUnlockLevel())});
    View()->_priceText->SetText(PriceText(TotalOf(Item().CurrencyPrice()._coins)));
    Listen(View()->_button, [this] { OnPowerUpClick(); });
    Keep(GetService<InventoryService>()->Subscribe(Kind(), [this](BaseItemFeature&) { ShowFace(); }));
    Listen(Item().OnInfiniteTimeExpireUpdated, [this] { ShowFace(); });
    ShowFace();
}

void PowerUpButtonController::ShowFace() {
    const bool isInfinite = Item().IsInfinite();
    if (_isInfinite && !isInfinite) {
        GetService<TimerService>()->StartTimer(ReactionTime, WhileAlive([this] {
                                                   _isInfinite = Item().IsInfinite();
                                                   OnPriceUpdated.Raise();
                                               }));
    } else {
        _isInfinite = isInfinite;
    }
    OnPriceUpdated.Raise();
    PowerUpButtonView& view = *View();
    if (_isLocked) return view.ShowFace(view._lockedGroup);
    if (_isFreeUse) return view.ShowFace(view._freeGroup);
    if (isInfinite) {
        view.ShowFace(view._infiniteGroup);
        // The last second has its price again.
        return view._infinitePuTimer->SetTime(Item().InfiniteTimeLeft() - 1,
                                              WhileAlive([this] { ShowFace(); }));
    }
    view._amountText->SetText(std::to_string(Item().GetAmount()));
    view.ShowFace(Item().GetAmount() > 0 ? view._amountGroup
                  : IsOfferedForAd()     ? view._watchAdGroup
                                         : view._priceGroup);
}

/// A free use does not outlast its level: whoever has not tried a new power-up is offered it once more.
void PowerUpButtonController::PrepareView() {
    _isAdUsed = _isFreeUse = false;
    _lastCost = Cost::Own;  // one's own answers at once, however early the last tap came
    _isLocked = !GetFeature<PowerUpsFeature>()->IsPowerUpUnlocked(Kind());
    ShowFace();
}

bool PowerUpButtonController::IsOfferedForAd() const {
    return Kind() == ItemType::JokerPowerUp && !_isAdUsed && GetFeature<AdsFeature>()->Offers().active;
}

bool PowerUpButtonController::CanBeUnlocked() const {
    return _isLocked && GetFeature<UserStateFeature>()->HasReached(GetUnlockLevel());
}

void PowerUpButtonController::GiveFreePowerup() {
    _isLocked = false;
    _isFreeUse = true;
    ShowFace();
}

void PowerUpButtonController::OnPowerUpClick() {
    auto* tooltips = GetService<TooltipService>();
    if (_isLocked) {
        const std::string when = CanBeUnlocked()
                                     ? Localized("Unlocks during this level")
                                     : Localized("Unlocks at level {0}", {std::to_string(GetUnlockLevel())});
        tooltips->ShowTooltip(when, View()->Object());
        // The button itself is silent, since each power-up has a sound of its own.
        PlaySound(GetService<SoundService>()->DefaultButtonClickSound());
        return;
    }
    const double now = View()->Engine().clock->Time();
    const double pause = now - std::exchange(_lastTap, now);
    // A power-up that would do nothing now is neither sold nor offered for an advertisement.
    const auto* level = GetFeature<GameplayFeature>()->Controller();
    if (!level || !level->CanUse(Kind())) return;
    const Cost cost = NextCost();
    const bool isDearer = cost > _lastCost, hasPrice = cost > Cost::Own;
    if (pause < (isDearer && hasPrice ? ReadingTime : isDearer || hasPrice ? ReactionTime : 0)) return;
    _lastCost = cost;
    if (cost == Cost::Advertisement) {
        return GetFeature<AdsFeature>()->ShowAd("JokerPowerUpButton",
                                                WhileAlive([this](const Result& result) {
                                                    if (result.Success()) OnClick.Raise();
                                                }));
    }
    if (cost == Cost::Coins && !GetService<InventoryService>()->CanWithdraw(Item().CurrencyPrice())) {
        GetFeature<PowerUpsFeature>()->OfferCoins(Kind(), View()->Object());
        return;
    }
    OnClick.Raise();
}

PowerUpButtonController::Cost PowerUpButtonController::NextCost() const {
    if (_isFreeUse) return Cost::Nothing;
    if (_isInfinite) return Cost::Time;
    if (Item().GetAmount() > 0) return Cost::Own;
    return IsOfferedForAd() ? Cost::Advertisement : Cost::Coins;
}

/// Reports the use of a power-up. One counts as spent also where it was free, which the report says as well.
void PowerUpButtonController::TrackUse(const Items& price) const {
    if (TotalOf(price._coins) > 0)
        return GetFeature<PowerUpsFeature>()->SendPurchaseAnalytics(Kind(), price, {});
    const std::string type(EnumName(Kind()));
    const auto* gameplay = GetFeature<GameplayFeature>();
    TrackEvent(MarketingAnalyticsEvent::pu_activate, {{"powerup_type", type}});
    TrackFlow(BIAnalyticsEvent::pu_activate, CurrencyFlowType::Out, Some(Kind()),
              {{"powerup_type", type},
               {"currentLevel", gameplay->CurrentLevel()},
               {"sub_level_number", gameplay->SubLevelId()},
               {"infinite", _isInfinite},
               {"is_free", _isFreeUse}});
}

Items PowerUpButtonController::Price() const {
    const Cost cost = NextCost();
    if (cost == Cost::Own) return Some(Kind());
    return cost == Cost::Coins ? Item().CurrencyPrice() : Items();
}

void PowerUpButtonController::Withdraw() {
    const Items price = Price();
    const bool isAd = NextCost() == Cost::Advertisement;
    TrackUse(price);
    if (_isFreeUse) {
        _isFreeUse = false;
        GetFeature<PowerUpsFeature>()->SetPowerUpUnlocked(Kind());
        return ShowFace();
    }
    GetFeature<GameplayFeature>()->UsedPowerups = true;
    if (_isInfinite) return;
    _isAdUsed = _isAdUsed || isAd;
    GetService<InventoryService>()->Withdraw(price);
    ShowFace();
}

}  // namespace vantrel
