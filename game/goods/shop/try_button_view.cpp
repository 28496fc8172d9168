/*
 * Shows a try button as free or priced, and centers it together with its advertisement button when
 * there is one.
 */
#include "game/goods/shop/try_button_view.h"

#include "framework/ui/localized_text.h"
#include "game/goods/rewards/reward_text.h"

namespace vantrel {

void TryButtonView::Show(int64_t price, bool canWatchAd) {
    _freeText->SetActive(price == 0);
    _priceGroup->SetActive(price > 0);
    _priceLabel->SetText(PriceText(price));
    SceneObject& ad = _watchAdButton->Object();
    ad.SetActive(canWatchAd);
    // The two stand in the middle together.
    RectTransform& place = *Object().Rect();
    // Half the advertisement button's offset, the other way: at x = 120 the whole view moves to
    // -60. Without it, the view returns to 0.
    const float shift = canWatchAd ? -ad.Rect()->AnchoredPosition().x / 2 : 0;
    place.SetAnchoredPosition({shift, place.AnchoredPosition().y});
}

void TryButtonView::ShowFreeTries(int left, int total) {
    _freeText->GetBelow<ExtendedText>()->Translate(total > 1 ? "Free {0}/{1}" : "Free",
                                                   {std::to_string(left), std::to_string(total)});
}

}  // namespace vantrel
