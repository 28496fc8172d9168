/*
 * Owns the root objects and drives their components through each frame. Created enters a component
 * in the lists that its class asks for; StartNew, Update, LateUpdate and Layout walk these lists
 * and skip what is empty, inactive or gone. Destroyed objects and removed components wait in two
 * further lists until EndFrame calls their last callbacks and frees them. Since callbacks may
 * change the lists, entries are emptied during the frame and erased afterwards.
 */
#include "engine/scene/scene.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/log.h"

namespace vantrel {

Scene::~Scene() {
    // Clear passes over kept roots, so the mark is taken off first. EndFrame then runs the last
    // callbacks while the scene's lists still exist.
    for (const auto& root : _roots) root->_isKept = false;
    Clear();
    EndFrame();
}

SceneObject& Scene::Create(std::string name, SceneObject* parent) {
    auto made = std::make_unique<SceneObject>(*this, std::move(name));
    SceneObject& object = *made;
    object._parent = parent;
    object._isActive = !parent || parent->_isActive;
    (parent ? parent->_children : _roots).push_back(std::move(made));
    OrderChanged();
    return object;
}

SceneObject* Scene::Find(std::string_view path) {
    const size_t slash = path.find('/');
    for (const auto& root : _roots) {
        if (root->_name != path.substr(0, slash)) continue;
        if (slash == std::string_view::npos) return root.get();
        // Several roots may share a name, so a miss below one of them lets the search go on with
        // the next.
        if (SceneObject* found = root->Find(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

void Scene::Created(Component& component) {
    // A class without a start step counts as started at once; otherwise CallEach would skip it
    // until StartNew has run.
    component._isStarted = !component._class->starts;
    if (component._class->starts) _toStart.push_back(&component);
    if (component._class->updates) _updating.push_back(&component);
    if (component._class->updatesLate) _updatingLate.push_back(&component);
    if (component._class->laysOut) _layingOut.push_back(&component);
}

void Scene::Forget(const Component& component) {
    // Emptied, not erased: the lists may be in use, and are tidied at the end of the frame.
    for (auto* list : {&_toStart, &_updating, &_updatingLate, &_layingOut}) {
        std::ranges::replace(*list, const_cast<Component*>(&component), static_cast<Component*>(nullptr));
    }
}

void Scene::StartNew() {
    for (size_t i = 0; i < _toStart.size(); ++i) {
        Component* component = _toStart[i];
        // An inactive component stays in the list and starts in a later frame, once it is active.
        if (!component || !component->_isActive || component->IsGone()) continue;
        component->_isStarted = true;
        // Emptied before the call, so that the entry is used up whatever OnStart does.
        _toStart[i] = nullptr;
        Guard(component->_class->name, [&] { component->OnStart(); });
    }
    std::erase(_toStart, nullptr);
}

void Scene::CallEach(const std::vector<Component*>& components, void (Component::*callback)()) {
    for (size_t i = 0; i < components.size(); ++i) {  // callbacks may add to the end
        Component* component = components[i];
        if (!component || !component->_isStarted || !component->_isActive || component->IsGone()) continue;
        Guard(component->_class->name, [&] { (component->*callback)(); });
    }
}

void Scene::Update() { CallEach(_updating, &Component::OnUpdate); }
void Scene::LateUpdate() { CallEach(_updatingLate, &Component::OnLateUpdate); }
void Scene::Layout() { CallEach(_layingOut, &Component::OnLayout); }

void Scene::EndFrame() {
    for (size_t i = 0; i < _doomed.size();) {
        if (_doomed[i].object && _engine.clock->Time() < _doomed[i].time) {
            ++i;
            continue;
        }
        if (_doomed[i].object) _doomed[i].object->Destroy();
        // The next entry moves into this index, so i stays as it is.
        _doomed.erase(_doomed.begin() + static_cast<std::ptrdiff_t>(i));
    }
    if (_gone.empty() && _goneComponents.empty()) return;
    // What OnDestroy destroys in turn goes in the same frame.
    while (!_gone.empty() || !_goneComponents.empty()) {
        // The list is swapped for an empty one, so that callbacks can add to it while this batch
        // is walked. The outer loop then takes the additions.
        const auto components = std::exchange(_goneComponents, {});
        for (const auto& component : components) {
            component->_object->Deactivate(*component);
            if (component->_isCreated) Guard(component->_class->name, [&] { component->OnDestroy(); });
            Forget(*component);
        }
        const auto objects = std::exchange(_gone, {});
        for (const auto& object : objects) object->CallDestroyed();
    }
    std::erase(_updating, nullptr);
    std::erase(_updatingLate, nullptr);
    std::erase(_layingOut, nullptr);
}

void Scene::Clear() {
    // Counts down because Destroy erases the root from this list, which shifts those behind it.
    for (size_t i = _roots.size(); i-- > 0;) {
        if (i < _roots.size() && !_roots[i]->_isKept) _roots[i]->Destroy();
    }
}

}  // namespace vantrel
