#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/scene/scene.h"
#include "framework/controllers/base_controller.h"
#include "framework/core/base_service.h"

namespace vantrel {

/// Makes the controllers that have no controller above them, and knows what all controllers may ask for.
class ControllerFactory : public BaseService {
public:
    explicit ControllerFactory(Scene& scene) : _scene(scene) {}

    template <class T, class... Args>
    std::shared_ptr<T> Create(Args&&... args) {
        auto controller = std::make_shared<T>(std::forward<Args>(args)...);
        controller->InjectDependencies(*this);
        Remember(controller);
        return controller;
    }

    /// Ends all controllers that are left, the latest first: before the application takes away what they ask.
    void DisposeControllers();

    /// Makes a view of the built-in bundle, at once. None, with an error in the log, when the file is missing
    /// or is no such view.
    template <class TView>
    TView* CreateView(std::string_view file, SceneObject* parent = nullptr) {
        SceneObject* object = CreateObject(file, parent);
        TView* view = object ? object->Get<TView>() : nullptr;
        if (object && !view) Refuse(*object, file);
        return view;
    }

    Scene& GetScene() const { return _scene; }
    ServiceResolver* ServicesForControllers() const { return Services(); }
    FeatureResolver* FeaturesForControllers() const;
    ConfigResolver* ConfigsForControllers() const { return Configs(); }

private:
    SceneObject* CreateObject(std::string_view file, SceneObject* parent);
    static void Refuse(SceneObject& object, std::string_view file);
    void Remember(const std::shared_ptr<BaseController>& controller);

    Scene& _scene;
    std::vector<std::weak_ptr<BaseController>> _controllers;
};

}  // namespace vantrel
