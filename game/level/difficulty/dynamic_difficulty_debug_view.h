#pragma once

#include "engine/text/label.h"
#include "framework/controllers/base_view_controller.h"
#include "framework/ui/extended_button.h"
#include "game/level/difficulty/difficulty_rules.h"

namespace vantrel {

/// A panel for developers that slides down over a level and tells how it was tuned.
class DynamicDifficultyDebugView : public BaseView {
public:
    Ref<ExtendedButton> _arrowBtn;

    BaseController* CreateController(BaseController& parent) override;
    void Init(const DynamicDifficultyCalculatedValues& values);
    /// Shows the values of a board. Nothing changes for one that the values do not know.
    void SetBoardValues(const DynamicDifficultyCalculatedValues& values, size_t currentBoardIndex);
    void ShowHide();

private:
    Ref<SceneObject> _panel;
    Ref<Label> _arrowTxt;
    Ref<Label> _games5Value, _games10Value, _games50Value, _games100Value;
    Ref<Label> _expectedValue, _currentValue, _deviationValue, _skillValue, _effectValue;
    Ref<Label> _uniqueBeforeValue, _uniqueAfterValue, _modsWRValue, _modsSKValue;
    bool _isHidden = true;

    BOOST_DESCRIBE_CLASS(DynamicDifficultyDebugView, (BaseView), (_arrowBtn), (),
                         (_panel, _arrowTxt, _games5Value, _games10Value, _games50Value, _games100Value,
                          _expectedValue, _currentValue, _deviationValue, _skillValue, _effectValue,
                          _uniqueBeforeValue, _uniqueAfterValue, _modsWRValue, _modsSKValue))
};

class DynamicDifficultyDebugController : public BaseViewController<DynamicDifficultyDebugView> {
protected:
    void OnViewLoaded() override;
};

}  // namespace vantrel
