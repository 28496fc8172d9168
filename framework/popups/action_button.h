#pragma once

#include <any>
#include <string>

#include "framework/core/result.h"
#include "framework/ui/context_fields.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

/// Runs an action of the action service when it is clicked, and can close the popup that it lies in before or
/// after. Its argument is written as a text and understood as what the action wants.
class ActionButton : public ExtendedButton, public IActionButton {
public:
    Event<const Result&> OnActionCompleted;

    /// Chooses the action by its name; none for no action.
    void SetActionType(std::string action) { _actionType = std::move(action); }
    /// Sets the action's argument, in place of the text that the view file gives. False when that is forbidden.
    bool InjectActionArgument(std::any argument);
    void DisableAction() { _actionType.clear(); }
    /// Makes the argument stay as it is from now on.
    void ForbidToInjectData() { _isDataInjectionForbidden = true; }
    void SetContext(BaseView& callerView, const ContextFieldData& data, const std::string& key) override;

    void OnStart() override;

private:
    void Act();
    void RunAction(Done onComplete);

    std::string _actionType, _stringArgument;
    std::any _argument;
    bool _isDataInjectionForbidden = false;
    Ref<BaseView> _callerView;
    Subscription _clicks;

    BOOST_DESCRIBE_CLASS(ActionButton, (ExtendedButton), (), (), (_actionType, _stringArgument))
};

}  // namespace vantrel
