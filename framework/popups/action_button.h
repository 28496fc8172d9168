#pragma once

#include <any>
#include <string>

#include "framework/core/result.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

/// Runs an action of the action service when it is clicked, and can close the popup that it lies in before or
/// after.
class ActionButton : public ExtendedButton {
public:
    Event<const Result&> OnActionCompleted;

    /// The name of an action; none for no action.
    void SetActionType(std::string action) { _actionType = std::move(action); }
    /// In place of the text that the view file gives.
    void SetArgument(std::any argument) { _argument = std::move(argument); }

    void OnPointerClick(const PointerEvent& event) override;

private:
    void RunAction(Done onComplete);

    std::string _actionType, _stringArgument;
    std::any _argument;

    BOOST_DESCRIBE_CLASS(ActionButton, (ExtendedButton), (), (), (_actionType, _stringArgument))
};

}  // namespace vantrel
