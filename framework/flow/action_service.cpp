/*
 * Maps action ids to named handlers and runs them on request, with each refusal or failure
 * reported as a Result. Bind fills the map and keeps ids and names unique. Callers come in by id
 * and name or by name alone, and both ways end in the static Run, which turns exceptions into
 * failures. FindAction and TryParse prepare names and data that arrive as text.
 */
#include "framework/flow/action_service.h"

#include <algorithm>
#include <charconv>

#include "engine/base/lower_case.h"
#include "framework/core/class_name.h"
#include "framework/core/debugger.h"

namespace vantrel {

std::vector<std::string_view>& ActionNames() {
    // Created on the first call, so static initializers in other source files can add names in
    // whatever order they run.
    static std::vector<std::string_view> names;
    return names;
}

// Makes all three checks before it decides, so one call can log several errors. The earlier
// binding stays: with Open bound to 7, neither another action with id 7 nor another Open with id 8
// gets in.
void ActionService::Bind(int id, std::string name, ArgumentTypes type, Handler handler) {
    bool isValid = true;
    const auto refuse = [&](const std::string& why) {
        Debugger::LogError(why);
        isValid = false;
    };
    if (id == 0) refuse("Action id: 0 is reserved to marking disabled actions");
    if (const auto taken = _actionsIDMapping.find(id); taken != _actionsIDMapping.end()) {
        refuse("Action id: " + std::to_string(id) + " already assigned to action: " + taken->second.name);
    }
    if (std::ranges::any_of(_actionsIDMapping,
                            [&](const auto& action) { return action.second.name == name; })) {
        refuse("Action name: " + name + " already assigned to action: " + name);
    }
    if (isValid) _actionsIDMapping.emplace(id, Action{std::move(name), type, std::move(handler)});
}

Result ActionService::CastFailure(const std::string& action, const std::any& data, std::string_view type) {
    std::string text = ClassName(data.type());
    // any_cast on a pointer gives null unless the type is exactly the one held, so at most one of
    // these four replaces the class name.
    if (const auto* value = std::any_cast<int>(&data)) text = std::to_string(*value);
    if (const auto* value = std::any_cast<float>(&data)) text = std::to_string(*value);
    if (const auto* value = std::any_cast<bool>(&data)) text = *value ? "True" : "False";
    if (const auto* value = std::any_cast<std::string>(&data)) text = *value;
    return Result::Failure("Cannot run action: " + action + " - failed to cast data from: " + text +
                           " to: " + std::string(type));
}

void ActionService::Run(int id, std::string_view name, const ActionData& data, Done onComplete) {
    const auto found = _actionsIDMapping.find(id);
    if (found == _actionsIDMapping.end()) {
        return Report(onComplete, Result::Failure("Action id doesn't exists: " + std::to_string(id) +
                                                  " name: " + std::string(name)));
    }
    // Enumerations may share numbers, so an id alone could run somebody else's handler. The name
    // has to agree as well.
    if (name != found->second.name) {
        return Report(
            onComplete,
            Result::Failure("Action name: " + std::string(name) + " doesn't match the mapped action name " +
                            found->second.name + " - verify the enums ids do not overlap!"));
    }
    Run(found->second, data, onComplete);
}

const ActionService::Action* ActionService::Find(std::string_view name) const {
    const auto found = std::ranges::find_if(_actionsIDMapping,
                                            [&](const auto& action) { return action.second.name == name; });
    return found == _actionsIDMapping.end() ? nullptr : &found->second;
}

void ActionService::RunAction(std::string_view name, const ActionData& data, Done onComplete) {
    const Action* action = Find(name);
    if (!action) return Report(onComplete, Result::Failure("there is no action " + std::string(name)));
    Run(*action, data, onComplete);
}

std::string ActionService::FindAction(std::string_view name) const {
    const auto found = std::ranges::find_if(_actionsIDMapping, [&](const auto& action) {
        // Only this lookup ignores case. It returns the bound spelling, which Find and RunAction
        // need, since they compare exactly.
        return LowerCase(name) == LowerCase(action.second.name);
    });
    return found == _actionsIDMapping.end() ? std::string() : found->second.name;
}

// Leaves data untouched when it returns false. An action that nobody has bound is treated like one
// without data: data is emptied and the answer is true.
bool ActionService::TryParse(std::string_view action, const std::string& text, std::any& data) const {
    const Action* wanted = Find(action);
    const char* end = text.data() + text.size();
    // The type of the argument picks the number format and also what data will hold, which must
    // match the handler's type exactly. Text must be used up to its end, so "12x" fails, and so
    // does an empty one.
    const auto parse = [&](auto value) {
        const auto [rest, error] = std::from_chars(text.data(), end, value);
        if (error != std::errc() || rest != end) return false;
        data = value;
        return true;
    };
    switch (wanted ? wanted->type : ArgumentTypes::None) {
        case ArgumentTypes::None:
            data.reset();
            return true;
        case ArgumentTypes::Int:
            return parse(0);
        case ArgumentTypes::Float:
            return parse(0.0f);
        case ArgumentTypes::Bool:
            if (text != "true" && text != "false" && text != "True" && text != "False") return false;
            data = text == "true" || text == "True";
            return true;
        default:
            data = text;
            return true;
    }
}

void ActionService::Run(const Action& action, const ActionData& data, const Done& onComplete) {
    // Covers only what the handler throws before it returns, not work that it finishes later.
    try {
        action.handler(data, onComplete);
    } catch (const std::exception& failure) {
        Debugger::LogException(failure);
        Report(onComplete,
               Result::Failure("exception trying to invoke action: " + action.name + "\n" + failure.what()));
    }
}

}  // namespace vantrel
