#include "framework/flow/action_service.h"

#include <algorithm>

#include "framework/core/debugger.h"

namespace vantrel {

void ActionService::Bind(int id, std::string name, Handler handler) {
    bool isValid = true;
    const auto refuse = [&](const std::string& why) {
        Debugger::LogError(why);
        isValid = false;
    };
    if (id == 0) refuse("Action id: 0 is reserved to marking disabled actions");
    if (const auto taken = _actions.find(id); taken != _actions.end()) {
        refuse("Action id: " + std::to_string(id) + " already assigned to action: " + taken->second.name);
    }
    if (std::any_of(_actions.begin(), _actions.end(),
                    [&](const auto& action) { return action.second.name == name; })) {
        refuse("Action name: " + name + " already assigned to action: " + name);
    }
    if (isValid) _actions.emplace(id, Action{std::move(name), std::move(handler)});
}

void ActionService::Run(int id, std::string_view name, const ActionData& data, Done onComplete) {
    const auto found = _actions.find(id);
    if (found == _actions.end()) {
        return Report(onComplete, Result::Failure("Action id doesn't exists: " + std::to_string(id) +
                                                  " name: " + std::string(name)));
    }
    if (name != found->second.name) {
        return Report(
            onComplete,
            Result::Failure("Action name: " + std::string(name) + " doesn't match the mapped action name " +
                            found->second.name + " - verify the enums ids do not overlap!"));
    }
    Run(found->second, data, onComplete);
}

void ActionService::RunAction(std::string_view name, const ActionData& data, Done onComplete) {
    const auto found = std::find_if(_actions.begin(), _actions.end(),
                                    [&](const auto& action) { return action.second.name == name; });
    if (found == _actions.end())
        return Report(onComplete, Result::Failure("there is no action " + std::string(name)));
    Run(found->second, data, onComplete);
}

void ActionService::Run(const Action& action, const ActionData& data, const Done& onComplete) {
    try {
        action.handler(data, onComplete);
    } catch (const std::exception& failure) {
        Debugger::LogException(failure);
        Report(onComplete,
               Result::Failure("exception trying to invoke action: " + action.name + "\n" + failure.what()));
    }
}

}  // namespace vantrel
