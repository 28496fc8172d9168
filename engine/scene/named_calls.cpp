/*
 * Lets content call methods of components by name. CallListeners hands each living target to
 * CallByName, which collects the matching methods before it runs the first, so the calls may
 * change the object's components.
 */
#include "engine/scene/named_calls.h"

#include <algorithm>

#include "engine/base/log.h"

namespace vantrel {

namespace {

std::vector<NamedMethod> FindMethods(const SceneObject& object, std::string_view call) {
    std::vector<NamedMethod> found;
    for (INamedCalls* component : object.GetAll<INamedCalls>()) {
        for (NamedMethod& method : component->NamedMethods()) {
            if (method.name == call.substr(0, call.find(' '))) found.push_back(std::move(method));
        }
    }
    return found;
}

}  // namespace

void CallByName(SceneObject& object, std::string_view call) {
    // A method may destroy the object; the remaining ones are skipped then.
    const Ref<SceneObject> alive = object;
    // "SetState There" has its blank at 8, so the argument starts at 9: "There". "Open" has none:
    // the smaller value is 3, and the argument starts at 4, the end, and is empty.
    const std::string_view argument = call.substr(std::min(call.find(' '), call.size() - 1) + 1);
    const std::vector<NamedMethod> methods = FindMethods(object, call);
    if (methods.empty()) LogError(object.Name() + " has no method \"" + std::string(call) + "\"");
    for (const NamedMethod& method : methods) {
        if (alive) Guard(call, [&] { method.call(argument); });
    }
}

bool HasNamedMethod(const SceneObject& object, std::string_view call) {
    return !FindMethods(object, call).empty();
}

void CallListeners(const std::vector<NamedListener>& listeners) {
    const std::vector<NamedListener> called = listeners;  // the object that owns them may end meanwhile
    for (const auto& [target, method] : called) {
        if (target) CallByName(*target, method);
    }
}

}  // namespace vantrel
