#pragma once

#include "framework/controllers/piece_controller.h"
#include "game/goods/rewards/currency_chip_view.h"

namespace vantrel {

/// Counts above the board what a coin rush has brought so far.
class CoinRushCollectView : public BaseView {
public:
    Ref<CurrencyChipView> _coins, _clovers;
    IconFlight _flight;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(CoinRushCollectView, (BaseView), (_coins, _clovers, _flight), (), ())
};

class CoinRushCollectController : public PieceController<CoinRushCollectView> {
protected:
    void OnViewLoaded() override;

private:
    void Fly(int64_t amount, const SceneObject& from, CurrencyChipView& to);
};

}  // namespace vantrel
