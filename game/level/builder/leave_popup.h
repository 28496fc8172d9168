#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"

namespace vantrel {

class LevelBuilderFeature;

class LeavePopupView : public BasePopupView {
public:
    Ref<ExtendedText> _titleText;
    Ref<ExtendedButton> _restartButton, _continueButton, _leaveButton;
    Ref<ExtendedButton> _playPreviousLevelButton, _playNextLevelButton;
    Ref<SceneObject> _otherLevels;  ///< both of them

    BOOST_DESCRIBE_CLASS(LeavePopupView, (BasePopupView),
                         (_titleText, _restartButton, _continueButton, _leaveButton, _playPreviousLevelButton,
                          _playNextLevelButton, _otherLevels),
                         (), ())
};

/// Leads from the test of a level back to the editor, or on to another test.
class LeavePopupController : public BasePopupController<LeavePopupView> {
public:
    LeavePopupController(LevelBuilderFeature& builder, std::string title, bool showClose, bool showContinue)
        : _levelBuilderFeature(builder),
          _title(std::move(title)),
          _showClose(showClose),
          _showContinue(showContinue) {
        DefaultAssetName = "LeaveLevelBuilderGameplayPopup";
    }

protected:
    void OnViewLoaded() override;

private:
    LevelBuilderFeature& _levelBuilderFeature;
    const std::string _title;
    const bool _showClose, _showContinue;
};

}  // namespace vantrel
