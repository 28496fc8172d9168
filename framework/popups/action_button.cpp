#include "framework/popups/action_button.h"

#include "framework/core/debugger.h"
#include "framework/core/running_services.h"
#include "framework/flow/action_service.h"
#include "framework/popups/popup_service.h"

namespace vantrel {

/// The action is a listener like others, so it goes with them where a button acts only once.
void ActionButton::OnStart() {
    _clicks = AddListener([this] { Act(); });
}

void ActionButton::Act() {
    if (_actionType.empty()) return;
    const Ref self = this;
    PopupService* popups = RunningServices::Find<PopupService>();
    if (!popups || _automaticClose == AutomaticClose::Disabled) return RunAction({});
    if (_automaticClose == AutomaticClose::Before) {
        // Also when nothing could be closed.
        return popups->CloseCurrent(PopupCloseCommand::Close, [self](const Result&) {
            if (self) self->RunAction({});
        });
    }
    // The one that is on top now, whatever the action opens.
    RunAction([id = popups->GetTopActivePopupId()](const Result&) {
        if (auto* running = RunningServices::Find<PopupService>()) running->Close(id);
    });
}

bool ActionButton::InjectActionArgument(std::any argument) {
    if (_isDataInjectionForbidden)
        Debugger::LogError("[View][ActionButton] Forbidden to inject any new data");
    else
        _argument = std::move(argument);
    return !_isDataInjectionForbidden;
}

void ActionButton::SetContext(BaseView& callerView, const ContextFieldData& data, const std::string& key) {
    const auto* actions = RunningServices::Find<ActionService>();
    const std::string action = actions ? actions->FindAction(data.Type) : std::string();
    const std::string where =
        "Type " + data.Type + ", name " + callerView.Object().Name() + " contextFieldKey " + key;
    if (action.empty())
        return Debugger::LogError("[View][ActionButton] Failed parsing to action type", where);
    _actionType = action;
    std::any argument;
    if (!actions->TryParse(action, data.Value, argument) || !InjectActionArgument(std::move(argument)))
        return Debugger::LogError("[View][ActionButton] Failed parsing to argument type", where);
    _callerView = callerView;
    if (!data.Text.empty()) SetButtonText(data.Text);
}

/// The view whose pages a button may turn.
static BaseView* ViewWithStates(const SceneObject& button) {
    for (const SceneObject* object = &button; object; object = object->Parent()) {
        for (BaseView* view : object->GetAll<BaseView>()) {
            if (view->HasStates()) return view;
        }
    }
    return nullptr;
}

void ActionButton::RunAction(Done onComplete) {
    ActionService* actions = RunningServices::Find<ActionService>();
    if (!actions) return;
    std::any argument = _argument;
    if (!argument.has_value() && !_stringArgument.empty() &&
        !actions->TryParse(_actionType, _stringArgument, argument)) {
        return Debugger::LogError("[View][ActionButton] Failed parsing to argument type",
                                  _actionType + " " + _stringArgument);
    }
    BaseView* view = _callerView ? _callerView.Get() : ViewWithStates(Object());
    actions->RunAction(_actionType, {argument, view},
                       [self = Ref(this), action = _actionType, onComplete](const Result& result) {
                           Debugger::Log("Button action " + action +
                                         " finished successfully: " + (result.Success() ? "True" : "False"));
                           Report(onComplete, result);
                           if (self) self->OnActionCompleted.Raise(result);
                       });
}

}  // namespace vantrel
