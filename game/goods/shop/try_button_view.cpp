#include "game/goods/shop/try_button_view.h"

#include "engine/text/number_format.h"

namespace vantrel {

void TryButtonView::Show(int64_t price, bool canWatchAd) {
    _freeText->SetActive(price == 0);
    _priceGroup->SetActive(price > 0);
    _priceLabel->SetText(WithThousands(price));
    _watchAdButton->Object().SetActive(canWatchAd);
}

}  // namespace vantrel
