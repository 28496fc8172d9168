#include "game/daily/try_button_view.h"

#include "engine/text/number_format.h"
#include "framework/core/running_services.h"
#include "game/daily/daily_challenge_feature.h"
#include "game/shop/shop_feature.h"

namespace vantrel {

void TryButtonView::Show(const DailyChallengeFeature& feature) {
    const int64_t price =
        feature.AvailableFreeTries(feature.SelectedDay()) > 0 ? 0 : TotalOf(feature.ReattemptPrice()._coins);
    _freeText->SetActive(price == 0);
    _priceGroup->SetActive(price > 0);
    _priceLabel->SetText(WithThousands(price));
    _watchAdButton->Object().SetActive(feature.IsWatchAdAvailable());
}

bool TryButtonView::Play(DailyChallengeFeature& feature) {
    if (feature.PlayDailyChallenge()) return true;
    if (auto* features = RunningServices::Find<FeatureResolver>())
        features->Resolve<ShopFeature>()->OfferCoins(_button->Object(), OutOfCoinsReason::DailyChallenge);
    return false;
}

}  // namespace vantrel
