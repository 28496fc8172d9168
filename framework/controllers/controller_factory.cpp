/*
 * Makes controllers and built-in views while holding the controllers weakly, so that the factory
 * never keeps one alive. Each created controller passes through `Remember`, and
 * `DisposeControllers` later ends those that still exist. A view that lacks the requested
 * component is destroyed by `Refuse` before the caller gets null.
 */
#include "framework/controllers/controller_factory.h"

#include "engine/base/log.h"
#include "engine/views/view_files.h"
#include "framework/core/debugger.h"

namespace vantrel {

FeatureResolver* ControllerFactory::FeaturesForControllers() const {
    return Services() ? Services()->Find<FeatureResolver>() : nullptr;
}

void ControllerFactory::Remember(const std::shared_ptr<BaseController>& controller) {
    Debugger::Assert("Controller factory cannot be used before late initialization!", IsInitialized());
    // Expired entries are swept only when the next push would reallocate. With capacity 4 and
    // three dead entries, one stays and the push makes two, without growth.
    if (_controllers.size() == _controllers.capacity())
        std::erase_if(_controllers, [](const auto& known) { return known.expired(); });
    _controllers.push_back(controller);
}

void ControllerFactory::DisposeControllers() {
    // The list is taken out first, so a controller that is created while others are disposed goes
    // into a fresh list and not into the one being walked.
    const auto controllers = std::exchange(_controllers, {});
    for (size_t i = controllers.size(); i-- > 0;) {
        if (const auto controller = controllers[i].lock()) controller->Dispose();
    }
}

SceneObject* ControllerFactory::CreateObject(std::string_view file, SceneObject* parent) {
    SceneObject* object = _scene.Engine().views->Create(_scene, file, parent);
    if (!object) LogError("there is no view " + std::string(file));
    return object;
}

void ControllerFactory::Refuse(SceneObject& object, std::string_view file) {
    LogError("the view " + std::string(file) + " is of another kind than its controller needs");
    object.Destroy();
}

}  // namespace vantrel
