#pragma once

#include <functional>
#include <vector>

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "game/level/outcome/loss_row_view.h"

namespace vantrel {

/// The questions to the player, one after the other: first about all that was found in the level, and then
/// about each progress that would end.
std::vector<std::vector<LossWarning>> QuestionsOf(const std::vector<LossWarning>& losses);

class AreYouSurePopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _giveUpButton;
    Ref<LossRowView> _loseItemsGO;
    Ref<Label> _text;
    Ref<SceneObject> _frame;

    BOOST_DESCRIBE_CLASS(AreYouSurePopupView, (BasePopupView), (_giveUpButton, _loseItemsGO, _text, _frame),
                         (), ())
};

/// Asks before a level is given up, be it to leave it or to begin it anew; see `QuestionsOf`.
class AreYouSurePopupController : public BasePopupController<AreYouSurePopupView> {
public:
    AreYouSurePopupController(const NamedView& view, const std::vector<LossWarning>& losses,
                              std::function<void()> onConfirm)
        : _questions(QuestionsOf(losses)), _giveUpAction(std::move(onConfirm)) {
        Use(view);
    }

protected:
    void OnViewLoaded() override;

private:
    void AskNext();
    void StepAside();
    void GiveUp();

    const std::vector<std::vector<LossWarning>> _questions;
    size_t _asked = 0;
    const std::function<void()> _giveUpAction;
};

}  // namespace vantrel
