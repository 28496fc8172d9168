#include "framework/controllers/controller_factory.h"

#include "engine/base/log.h"
#include "engine/views/view_files.h"

namespace vantrel {

FeatureResolver* ControllerFactory::FeaturesForControllers() const {
    return Services() ? Services()->Find<FeatureResolver>() : nullptr;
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
