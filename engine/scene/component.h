#pragma once

#include <memory>
#include <string_view>
#include <typeinfo>

#include "engine/base/ref.h"
#include "engine/records/type_of.h"

namespace vantrel {

class DrawOrder;
class Scene;
class SceneObject;
struct ComponentClass;
struct Engine;

/// One ability of a scene object: to be seen, to be pressed, to be a popup's view.
///
/// The fields that a view file may set, and that a copy takes over, are those listed with
/// BOOST_DESCRIBE_CLASS. The callbacks come in this order: OnCreate and OnEnable inside the call that makes
/// or activates the object, OnStart before its first frame, then OnUpdate, OnLateUpdate and OnLayout in each
/// frame while it is active, and at its end OnDisable and OnDestroy. Only callbacks that a class overrides
/// cost anything.
class Component : public Tracked {
public:
    ~Component() override = default;

    SceneObject& Object() const { return *_object; }
    const ComponentClass& Class() const { return *_class; }
    Scene& GetScene() const;
    const vantrel::Engine& Engine() const;

    bool IsEnabled() const { return _isEnabled; }
    void SetEnabled(bool enabled);
    /// Whether it is enabled, and so are its object and all above it.
    bool IsActive() const { return _isActive; }

    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    virtual void OnUpdate() {}
    virtual void OnLateUpdate() {}
    /// Settles sizes, after everything has moved.
    virtual void OnLayout() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}
    /// Called when the size of the object's rectangle has changed.
    virtual void OnRectChanged() {}
    /// Called when the object, or one above it, has a new parent.
    virtual void OnParentChanged() {}
    /// Adds itself to what is drawn. For components that are seen, or that change how those below them are.
    virtual void JoinDrawing(DrawOrder&) {}

protected:
    Component() = default;

private:
    friend class Scene;
    friend class SceneObject;

    const ComponentClass* _class = nullptr;
    SceneObject* _object = nullptr;
    bool _isEnabled = true;
    bool _isActive = false;
    bool _isCreated = false;
    bool _isStarted = false;

    BOOST_DESCRIBE_CLASS(Component, (), (), (), (_isEnabled))
};

/// What the scene knows of a component's class.
struct ComponentClass {
    std::string_view name;
    const std::type_info* type;
    const RecordInfo* fields;
    std::unique_ptr<Component> (*make)();
    bool starts, updates, updatesLate, laysOut;  ///< whether it overrides these callbacks
};

template <class T>
const ComponentClass& ClassOf() {
    static_assert(std::derived_from<T, Component>);
    const auto overrides = [](auto own, auto base) { return !std::is_same_v<decltype(own), decltype(base)>; };
    static const ComponentClass info{TypeName<T>(),
                                     &typeid(T),
                                     &RecordOf<T>(),
                                     [] { return std::unique_ptr<Component>(std::make_unique<T>()); },
                                     overrides(&T::OnStart, &Component::OnStart),
                                     overrides(&T::OnUpdate, &Component::OnUpdate),
                                     overrides(&T::OnLateUpdate, &Component::OnLateUpdate),
                                     overrides(&T::OnLayout, &Component::OnLayout)};
    return info;
}

}  // namespace vantrel
