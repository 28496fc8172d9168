#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/timer_text_mesh.h"
#include "game/level/outcome/loss_row_view.h"

namespace vantrel {

class OutOfLivesPopupView : public BasePopupView {
public:
    Ref<TimerTextMesh> _nextLifeTimer;
    Ref<ExtendedButton> _refillButton, _refillWatchAdButton;
    Ref<Label> _refillPriceLabel;
    Ref<SceneObject> _frame;  ///< grows for what would be lost
    Ref<SceneObject> _stake;
    Ref<LossRowView> _loseItemsGO;

    BOOST_DESCRIBE_CLASS(OutOfLivesPopupView, (BasePopupView),
                         (_nextLifeTimer, _refillButton, _refillWatchAdButton, _refillPriceLabel, _frame,
                          _stake, _loseItemsGO),
                         (), ())
};

/// Offers new lives, and leaves as soon as there is one, wherever it comes from.
class OutOfLivesPopupController : public BasePopupController<OutOfLivesPopupView> {
public:
    explicit OutOfLivesPopupController(std::vector<LossWarning> losses) : _losses(std::move(losses)) {
        DefaultAssetName = "OutOfLivesPopup";
    }

protected:
    void OnViewLoaded() override;

private:
    void ShowLosses();

    const std::vector<LossWarning> _losses;
    bool _isLeaving = false;
};

}  // namespace vantrel
