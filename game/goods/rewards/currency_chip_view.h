#pragma once

#include "engine/text/label.h"
#include "engine/ui/image.h"
#include "framework/controllers/sub_controller.h"
#include "framework/ui/extended_button.h"
#include "game/goods/rewards/currency_animation_target.h"
#include "game/goods/rewards/icon_flight.h"

namespace vantrel {

/// A counter: shows how much the player has of something, and follows whatever comes and goes.
class CurrencyChipView : public CurrencyAnimationTarget {
public:
    ItemType _kind{};  ///< none for one that others fill
    Ref<ExtendedButton> _button;
    Ref<Image> _icon;
    Ref<Label> _amountText;

    bool Takes(ItemType kind) const override { return kind == _kind || CurrencyAnimationTarget::Takes(kind); }

    void SetCurrencyAmount(int64_t amount);
    int64_t CurrencyAmount() const { return _currencyAmount; }
    /// Counts up by what has just arrived.
    void CurrencyCountingAnimation(int64_t amount, const IconFlight& flight);

    BaseController* CreateController(BaseController& parent) override;

private:
    int64_t _currencyAmount = 0;

public:
    static constexpr FieldNote fieldNotes[] = {{"_button", MayBeUnset}};

private:
    BOOST_DESCRIBE_CLASS(CurrencyChipView, (CurrencyAnimationTarget), (_kind, _button, _icon, _amountText),
                         (), ())
};

class CurrencyWidgetController : public SubController<CurrencyChipView> {
protected:
    void OnViewLoaded() override;
};

}  // namespace vantrel
