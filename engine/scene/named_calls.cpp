#include "engine/scene/named_calls.h"

#include "engine/base/log.h"

namespace vantrel {

void CallByName(SceneObject& object, std::string_view method) {
    const Ref<SceneObject> alive = object;
    for (INamedCalls* component : object.GetAll<INamedCalls>()) {
        if (alive) Guard(method, [&] { component->OnNamedCall(method); });
    }
}

void CallListeners(const std::vector<NamedListener>& listeners) {
    const std::vector<NamedListener> called = listeners;  // the object that owns them may end meanwhile
    for (const auto& [target, method] : called) {
        if (target) CallByName(*target, method);
    }
}

}  // namespace vantrel
