#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "engine/scene/rect_transform.h"

namespace vantrel {

enum class KeepPlace { World, Local };

/// A named place in the scene with components on it and other objects below it. It owns both.
///
/// After `Destroy` every `Ref` to it, to its components and to all below answers none; the object itself, its
/// callbacks included, ends with the frame.
class SceneObject final : public Tracked {
public:
    SceneObject(Scene& scene, std::string name);
    ~SceneObject() override;

    Scene& GetScene() const { return _scene; }
    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    /// A number that is never used again for another object.
    int Id() const { return _id; }

    // The tree.
    SceneObject* Parent() const { return _parent; }
    const std::vector<std::unique_ptr<SceneObject>>& Children() const { return _children; }
    SceneObject& AddChild(std::string name);
    void SetParent(SceneObject* parent, KeepPlace keep = KeepPlace::World);
    int SiblingIndex() const;
    /// Sets the place among its siblings: 0 lies behind all others, and a negative index counts from the end.
    void SetSiblingIndex(int index);
    /// The topmost object above it, none for a root.
    SceneObject* GetTopParent() const;
    /// The object at a path from here: "panel/title". An empty path is the object itself.
    SceneObject* Find(std::string_view path);
    /// The first object with this name anywhere below, depth first.
    SceneObject* FindBelow(std::string_view name);

    // Activity: "active itself" and "active with all above it" are two questions.
    bool IsActiveSelf() const { return _isActiveSelf; }
    bool IsActive() const { return _isActive; }
    void SetActive(bool active);

    // Components.
    template <class T>
    T& Add() {
        return static_cast<T&>(Add(ClassOf<T>()));
    }
    Component& Add(const ComponentClass& type);
    void Remove(Component& component);
    const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }
    template <class T>
    T* Get() const;
    template <class T>
    std::vector<T*> GetAll() const;
    /// Finds components on this object or below it, on inactive objects too.
    template <class T>
    T* GetBelow() const;
    template <class T>
    std::vector<T*> GetAllBelow() const;
    /// Finds the component on the nearest object above this one.
    template <class T>
    T* TryGetComponentFromAnyParent() const;

    // Place. Local is within the parent; z only decides what lies in front.
    Vec3 LocalPosition() const { return _position; }
    float LocalRotation() const { return _rotation; }
    Vec2 LocalScale() const { return _scale; }
    void SetLocalPosition(Vec3 position);
    /// Turns the object, in degrees, anticlockwise, also beyond a full turn.
    void SetLocalRotation(float degrees);
    void SetLocalScale(Vec2 scale);
    void SetLocalScale(float scale) { SetLocalScale(Vec2{scale, scale}); }
    const Affine& World() const;
    Vec3 WorldPosition() const;
    void SetWorldPosition(Vec3 position);
    float WorldRotation() const;
    Vec2 WorldScale() const;
    Vec2 ToWorld(Vec2 local) const { return World().Point(local); }
    Vec2 ToLocal(Vec2 world) const { return World().Inverse().Point(world); }

    /// The rectangle of an interface element, none for an object without one.
    RectTransform* Rect() const { return _rect.get(); }
    RectTransform& AddRect();

    /// A deep copy whose inner references point into the copy. Its local place is kept.
    SceneObject& Copy(SceneObject* parent) const;
    /// Destroys the object in `seconds` of game time, or with this frame.
    void Destroy(float seconds = 0);
    /// Lets the object survive a restart of the scene.
    void KeepAcrossScenes() { _isKept = true; }

private:
    friend class RectTransform;
    friend class Scene;
    friend class CopiedObjects;
    friend class Component;

    void RefreshActivity();
    void Activate(Component& component);
    void Deactivate(Component& component);
    void Moved();
    void PlaceAt(Vec3 position);
    void ParentChanged();
    void AnswerGone();
    void CallDestroyed();
    template <class T>
    void CollectBelow(std::vector<T*>& found) const;

    Scene& _scene;
    std::string _name;
    const int _id;
    SceneObject* _parent = nullptr;
    std::vector<std::unique_ptr<SceneObject>> _children;
    std::vector<std::unique_ptr<Component>> _components;
    std::unique_ptr<RectTransform> _rect;

    Vec3 _position;
    float _rotation = 0;
    Vec2 _scale{1, 1};
    mutable Affine _world;
    mutable bool _isWorldKnown = false;

    bool _isActiveSelf = true;
    bool _isActive = false;
    bool _isKept = false;
};

template <class T>
T* SceneObject::Get() const {
    for (const auto& component : _components) {
        if (auto* found = dynamic_cast<T*>(component.get())) return found;
    }
    return nullptr;
}

template <class T>
std::vector<T*> SceneObject::GetAll() const {
    std::vector<T*> found;
    for (const auto& component : _components) {
        if (auto* match = dynamic_cast<T*>(component.get())) found.push_back(match);
    }
    return found;
}

template <class T>
T* SceneObject::GetBelow() const {
    if (T* found = Get<T>()) return found;
    for (const auto& child : _children) {
        if (T* found = child->GetBelow<T>()) return found;
    }
    return nullptr;
}

template <class T>
void SceneObject::CollectBelow(std::vector<T*>& found) const {
    for (const auto& component : _components) {
        if (auto* match = dynamic_cast<T*>(component.get())) found.push_back(match);
    }
    for (const auto& child : _children) child->CollectBelow(found);
}

template <class T>
std::vector<T*> SceneObject::GetAllBelow() const {
    std::vector<T*> found;
    CollectBelow(found);
    return found;
}

template <class T>
T* SceneObject::TryGetComponentFromAnyParent() const {
    for (const SceneObject* above = _parent; above; above = above->_parent) {
        if (T* found = above->Get<T>()) return found;
    }
    return nullptr;
}

}  // namespace vantrel
