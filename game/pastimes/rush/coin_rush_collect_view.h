#pragma once

#include "framework/controllers/sub_controller.h"
#include "game/goods/rewards/currency_chip_view.h"

namespace vantrel {

/// Counts above the board what a coin rush has brought so far.
class CoinRushCollectView : public BaseView {
public:
    Ref<CurrencyChipView> _coins, _clovers;
    Ref<CurrencyChipView> _lives;  ///< comes with the first one: few levels have any
    IconFlight _flight;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(CoinRushCollectView, (BaseView), (_coins, _clovers, _lives, _flight), (), ())
};

class CoinRushCollectController : public SubController<CoinRushCollectView> {
protected:
    void OnViewLoaded() override;

private:
    void Fly(const ItemKind& kind, int64_t amount, const SceneObject& from, CurrencyChipView& to);
};

}  // namespace vantrel
