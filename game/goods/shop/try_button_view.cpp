#include "game/goods/shop/try_button_view.h"

#include "game/goods/rewards/reward_text.h"

namespace vantrel {

void TryButtonView::Show(int64_t price, bool canWatchAd) {
    _freeText->SetActive(price == 0);
    _priceGroup->SetActive(price > 0);
    _priceLabel->SetText(ShortAmount(price));
    _watchAdButton->Object().SetActive(canWatchAd);
}

}  // namespace vantrel
