#include "framework/controllers/controller_container.h"

#include <typeindex>

#include "engine/base/contains.h"
#include "framework/controllers/base_controller.h"

namespace vantrel {

ControllerContainer::~ControllerContainer() = default;

bool ControllerContainer::IsExactly(const BaseController& controller, const std::type_info& type) {
    return typeid(controller) == type;
}

const ControllerContainer& ControllerContainer::ContainerOf(BaseController& controller) {
    return controller.Container();
}

void ControllerContainer::Dispose() {
    const auto children = std::exchange(_childrenControllers, {});
    std::vector<std::type_index> classes;
    for (const auto& child : children) {
        const BaseController& controller = *child;
        const std::type_index type = typeid(controller);
        if (!Contains(classes, type)) classes.push_back(type);
    }
    for (const std::type_index type : classes) {
        for (const auto& child : children) {
            const BaseController& controller = *child;
            if (type == typeid(controller)) child->Dispose();
        }
    }
    for (const auto& child : children) child->DeleteAfterFrame(child);
}

}  // namespace vantrel
