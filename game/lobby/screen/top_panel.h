#pragma once

#include "framework/controllers/sub_controller.h"
#include "framework/ui/timer_text_mesh.h"
#include "game/goods/rewards/currency_chip_view.h"

namespace vantrel {

/// The lobby's upper bar: the player's lives, coins and clovers.
class TopPanelView : public BaseView {
public:
    Ref<CurrencyChipView> _lives, _coins, _clovers;
    Ref<ExtendedButton> _livesButton, _coinsButton;  ///< the way to more of them
    Ref<ExtendedButton> _cloversButton;              ///< says where they come from
    Ref<TimerTextMesh> _livesTimer;                  ///< until the next life, or the end of infinite ones
    Ref<SceneObject> fullTxtObject, _infiniteSign;
    Ref<SceneObject> _freeSign;  ///< the gift of the day waits in the shop

    BaseController* CreateController(BaseController& parent) override;
    /// Moves the bar: 0 shows it, 1 has pushed it out of the screen.
    void SetBarOutValue(float value);
    /// Lets the bar come or go.
    void Slide(bool isIn);

    BOOST_DESCRIBE_CLASS(TopPanelView, (BaseView),
                         (_lives, _coins, _clovers, _livesButton, _coinsButton, _cloversButton, _livesTimer,
                          fullTxtObject, _infiniteSign, _freeSign),
                         (), ())
};

class TopPanelController : public SubController<TopPanelView> {
public:
    void ShowLives();

protected:
    void OnViewLoaded() override;

private:
    void ShowGift();
};

}  // namespace vantrel
