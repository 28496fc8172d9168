#include "game/goods/rewards/currency_chip_view.h"

#include "game/goods/inventory/inventory_service.h"
#include "game/goods/rewards/reward_text.h"

namespace vantrel {

BaseController* CurrencyChipView::CreateController(BaseController& parent) {
    return _kind == ItemType::None ? nullptr : &parent.CreateOver<CurrencyWidgetController>(*this);
}

void CurrencyWidgetController::OnViewLoaded() {
    auto* inventory = GetService<InventoryService>();
    const ItemType kind = View()->_kind;
    Keep(inventory->Subscribe(
        kind, [this](BaseItemFeature& item) { View()->SetCurrencyAmount(item.GetAmount()); }));
    View()->SetCurrencyAmount(inventory->GetAmount(kind));
}

void CurrencyChipView::SetCurrencyAmount(int64_t amount) {
    _currencyAmount = amount;
    _amountText->SetText(FormatCurrencyDefault(amount));
}

void CurrencyChipView::CurrencyCountingAnimation(int64_t amount, const IconFlight& flight) {
    SetCurrencyAmount(_currencyAmount + amount);
    PunchTarget(flight, _icon->Object());
}

}  // namespace vantrel
