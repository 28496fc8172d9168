#pragma once

#include "framework/controllers/base_view_controller.h"
#include "game/goods/rewards/reward_chips_view.h"

namespace vantrel {

/// What a rush has brought so far, above the board.
class CoinRushCollectView : public BaseView {
public:
    Ref<RewardChipsView> _chips;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(CoinRushCollectView, (BaseView), (_chips), (), ())
};

class CoinRushCollectController : public BaseViewController<CoinRushCollectView> {
protected:
    void OnViewLoaded() override;
    void InitializeAutoInTransition() override {}
};

}  // namespace vantrel
