#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/links.h"

namespace vantrel {

/// A method that content may call by its name. It may want an argument, which follows the name after a blank:
/// "SetState There".
struct NamedMethod {
    NamedMethod(std::string_view name, std::function<void(std::string_view)> call)
        : name(name), call(std::move(call)) {}
    NamedMethod(std::string_view name, std::function<void()> call)
        : name(name), call([call = std::move(call)](std::string_view) { call(); }) {}

    std::string_view name;
    std::function<void(std::string_view argument)> call;
};

/// A component that lets content call it: clips on their way, and events of other components.
class INamedCalls {
public:
    virtual ~INamedCalls() = default;
    virtual std::vector<NamedMethod> NamedMethods() = 0;
};

/// Calls the method on all components of the object that have it.
void CallByName(SceneObject& object, std::string_view call);
/// Whether one of them has it.
bool HasNamedMethod(const SceneObject& object, std::string_view call);

/// A method that an event calls, as written in a view file: [{ "target": "panel/chest", "method": "Open" }].
struct NamedListener {
    Ref<SceneObject> target;
    std::string method;
};
BOOST_DESCRIBE_STRUCT(NamedListener, (), (target, method))

void CallListeners(const std::vector<NamedListener>& listeners);

}  // namespace vantrel
