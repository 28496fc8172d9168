#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/links.h"

namespace vantrel {

/// A component whose methods content may call by name: clips on their way, and events of other components.
class INamedCalls {
public:
    virtual ~INamedCalls() = default;
    virtual void OnNamedCall(std::string_view method) = 0;
};

/// Calls the method on all such components of the object.
void CallByName(SceneObject& object, std::string_view method);

/// A method that an event calls, as written in a view file: [{ "target": "panel/chest", "method": "Open" }].
struct NamedListener {
    Ref<SceneObject> target;
    std::string method;
};
BOOST_DESCRIBE_STRUCT(NamedListener, (), (target, method))

void CallListeners(const std::vector<NamedListener>& listeners);

}  // namespace vantrel
