#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/engine.h"
#include "engine/scene/scene_object.h"

namespace vantrel {

/// All objects of the game and the part of each frame that is theirs.
///
/// One frame runs input, StartNew, Update, tweens, animators, LateUpdate, Layout, drawing and EndFrame, in
/// this order.
class Scene {
public:
    explicit Scene(const Engine& engine) : _engine(engine) {}
    ~Scene();
    Scene(const Scene&) = delete;

    const vantrel::Engine& Engine() const { return _engine; }

    SceneObject& Create(std::string name, SceneObject* parent = nullptr);
    const std::vector<std::unique_ptr<SceneObject>>& Roots() const { return _roots; }
    /// The object at a path that begins with a root: "Canvas/popup/title".
    SceneObject* Find(std::string_view path);

    void StartNew();
    void Update();
    void LateUpdate();
    void Layout();
    /// Calls OnDestroy of what was destroyed, then deletes it.
    void EndFrame();

    /// Destroys everything that is not kept, as a restart of the game does.
    void Clear();

    /// A number that grows whenever an object comes, goes, or changes its place in the tree, its activity or
    /// its z. A sorted list of objects is outdated then.
    uint64_t OrderVersion() const { return _orderVersion; }
    void OrderChanged() { ++_orderVersion; }

private:
    friend class SceneObject;
    friend class Component;

    struct Doomed {
        Ref<SceneObject> object;
        double time;
    };

    void Created(Component& component);
    void Forget(const Component& component);
    void CallEach(const std::vector<Component*>& components, void (Component::*callback)());

    const vantrel::Engine _engine;
    std::vector<std::unique_ptr<SceneObject>> _roots;
    std::vector<Component*> _toStart, _updating, _updatingLate, _layingOut;
    std::vector<std::unique_ptr<SceneObject>> _gone;
    std::vector<std::unique_ptr<Component>> _goneComponents;
    std::vector<Doomed> _doomed;
    int _lastId = 0;
    uint64_t _orderVersion = 0;
};

}  // namespace vantrel
