#include "framework/popups/action_button.h"

#include "framework/core/debugger.h"
#include "framework/core/running_services.h"
#include "framework/flow/action_service.h"
#include "framework/popups/popup_service.h"

namespace vantrel {

void ActionButton::OnPointerClick(const PointerEvent& event) {
    const bool acts = event.button == 0 && IsInteractable() && !_actionType.empty();
    const Ref self = this;
    ExtendedButton::OnPointerClick(event);
    if (!acts || !self) return;
    PopupService* popups = RunningServices::Find<PopupService>();
    if (!popups || _automaticClose == AutomaticClose::Disabled) return RunAction({});
    if (_automaticClose == AutomaticClose::Before) {
        // Also when nothing could be closed.
        return popups->CloseCurrent(PopupCloseCommand::Close, [self](const Result&) {
            if (self) self->RunAction({});
        });
    }
    // The one that is on top now, whatever the action opens.
    RunAction([popups, id = popups->GetTopActivePopupId()](const Result&) { popups->Close(id); });
}

void ActionButton::RunAction(Done onComplete) {
    ActionService* actions = RunningServices::Find<ActionService>();
    if (!actions) return;
    const std::any argument =
        _argument.has_value() || _stringArgument.empty() ? _argument : std::any(_stringArgument);
    actions->RunAction(_actionType, {argument, nullptr},
                       [self = Ref(this), onComplete](const Result& result) {
                           Debugger::Log("Button action finished", result.ToString());
                           Report(onComplete, result);
                           if (self) self->OnActionCompleted.Raise(result);
                       });
}

}  // namespace vantrel
