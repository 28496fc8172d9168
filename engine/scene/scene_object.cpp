/*
 * Keeps the tree of objects, their components, their activity and their place. A parent owns its
 * children, and the scene owns the roots; Destroy and Remove hand ownership to the scene, which
 * ends things in EndFrame. Activity flows down from the parent, and a component is created when
 * its object is first active. World transforms are computed on demand and cached, and a change of
 * place makes the caches below it invalid. Copy builds a switched-off tree first, then redirects
 * its links, and wakes it last.
 */
#include "engine/scene/scene_object.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/links.h"
#include "engine/scene/scene.h"

namespace vantrel {

SceneObject::SceneObject(Scene& scene, std::string name)
    : _scene(scene), _name(std::move(name)), _id(++scene._lastId) {}

// The components die with the object, so the scene's lists must drop their pointers to them.
SceneObject::~SceneObject() {
    for (const auto& component : _components) _scene.Forget(*component);
}

SceneObject& SceneObject::AddChild(std::string name) { return _scene.Create(std::move(name), this); }

void SceneObject::SetParent(SceneObject* parent, KeepPlace keep) {
    if (parent == _parent) return;
    // Walks up from the new parent. Meeting this object there would close the tree into a ring,
    // and the walks to the root would not end.
    for (const SceneObject* above = parent; above; above = above->_parent) {
        if (above == this) return LogError("an object can't be put below itself: " + _name);
    }
    // Read before the move, since all three depend on the old parents.
    const Vec3 position = WorldPosition();
    const float rotation = WorldRotation();
    const Vec2 scale = WorldScale();

    auto& from = _parent ? _parent->_children : _scene._roots;
    auto& to = parent ? parent->_children : _scene._roots;
    const auto self = std::ranges::find_if(from, [this](const auto& o) { return o.get() == this; });
    if (self == from.end()) return;  // destroyed already
    std::unique_ptr<SceneObject> owned = std::move(*self);
    from.erase(self);
    _parent = parent;
    to.push_back(std::move(owned));

    _isWorldKnown = true;  // so that Moved() reaches all below
    Moved();
    if (keep == KeepPlace::World) {
        const Vec2 above = parent ? parent->WorldScale() : Vec2{1, 1};
        // A world scale of 2 under a parent of scale 4 gives 0.5. Under a parent of scale 0 no
        // local scale could restore it, so the size is taken as it is, without a division.
        const auto within = [](float size, float outer) { return outer == 0 ? size : size / outer; };
        SetLocalRotation(rotation - (parent ? parent->WorldRotation() : 0));
        SetLocalScale(Vec2{within(scale.x, above.x), within(scale.y, above.y)});
        SetWorldPosition(position);
    }
    // The size depends on the new parent's rectangle. With KeepPlace::World the anchored position
    // has just been fitted to that parent, so the place holds; with Local it is unchanged, and the
    // place follows the new anchors.
    if (_rect) _rect->Refresh();
    _scene.OrderChanged();
    RefreshActivity();
    ParentChanged();
}

void SceneObject::ParentChanged() {
    for (size_t i = 0; i < _components.size(); ++i) _components[i]->OnParentChanged();
    for (size_t i = 0; i < _children.size(); ++i) _children[i]->ParentChanged();
}

int SceneObject::SiblingIndex() const {
    const auto& siblings = _parent ? _parent->_children : _scene._roots;
    const auto self = std::ranges::find_if(siblings, [this](const auto& o) { return o.get() == this; });
    // For a destroyed object that has left the list this is the number of siblings, which
    // SetSiblingIndex takes as "not found".
    return static_cast<int>(self - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
    auto& siblings = _parent ? _parent->_children : _scene._roots;
    const int count = static_cast<int>(siblings.size()), from = SiblingIndex();
    if (from == count) return;
    // With four siblings, -1 becomes 3, 9 is cut to 3, and -9 becomes -5 and then 0.
    const int to = std::clamp(index < 0 ? count + index : index, 0, count - 1);
    const auto begin = siblings.begin();
    // Moves one sibling and keeps the order of the others: in A B C D, from 1 to 3 gives A C D B.
    if (from < to) std::rotate(begin + from, begin + from + 1, begin + to + 1);
    if (to < from) std::rotate(begin + to, begin + from, begin + from + 1);
    _scene.OrderChanged();
}

SceneObject* SceneObject::GetTopParent() const {
    SceneObject* top = _parent;
    while (top && top->_parent) top = top->_parent;
    return top;
}

SceneObject* SceneObject::Find(std::string_view path) {
    if (path.empty()) return this;
    const size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    for (const auto& child : _children) {
        if (child->_name != first) continue;
        if (slash == std::string_view::npos) return child.get();
        // If the rest of the path is missing here, a later child of the same name may still have
        // it.
        if (SceneObject* found = child->Find(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

SceneObject* SceneObject::FindBelow(std::string_view name) {
    for (const auto& child : _children) {
        if (child->_name == name) return child.get();
        if (SceneObject* found = child->FindBelow(name)) return found;
    }
    return nullptr;
}

void SceneObject::SetActive(bool active) {
    if (_isActiveSelf == active) return;
    _isActiveSelf = active;
    RefreshActivity();
}

void SceneObject::RefreshActivity() {
    const bool active = _isActiveSelf && (!_parent || _parent->_isActive) && !IsGone();
    // Children depend on this result and not on the reason for it, so if it is unchanged, nothing
    // below needs a visit.
    if (active == _isActive) return;
    // Set before the callbacks, so that they and the children see the new state. If a callback
    // switches the object back, the nested call handles that change and the loops here stop.
    _isActive = active;
    _scene.OrderChanged();
    // The callbacks may switch this object again, or add to it and take from it.
    for (size_t i = 0; i < _components.size() && _isActive == active; ++i) {
        if (active) {
            Activate(*_components[i]);
        } else {
            Deactivate(*_components[i]);
        }
    }
    for (size_t i = 0; i < _children.size() && _isActive == active; ++i) _children[i]->RefreshActivity();
}

void SceneObject::Activate(Component& component) {
    if (!_isActive || component._isActive) return;
    if (!component._isCreated) {
        // Set before OnCreate, so that an activation from within it doesn't create the component
        // twice. A disabled component is created too, but not enabled.
        component._isCreated = true;
        Guard(component._class->name, [&] { component.OnCreate(); });
        _scene.Created(component);
    }
    // Asked again because OnCreate may have switched off the object, removed the component, or
    // already led to its activation.
    if (!component._isEnabled || !_isActive || component._isActive || component.IsGone()) return;
    component._isActive = true;
    Guard(component._class->name, [&] { component.OnEnable(); });
}

void SceneObject::Deactivate(Component& component) {
    if (!component._isActive) return;
    // Cleared first, so that a nested call returns at once and each OnEnable is answered by one
    // OnDisable.
    component._isActive = false;
    Guard(component._class->name, [&] { component.OnDisable(); });
}

Component& SceneObject::Add(const ComponentClass& type) {
    std::unique_ptr<Component> made = type.make();
    Component& component = *made;
    component._class = &type;
    component._object = this;
    _components.push_back(std::move(made));
    _scene.OrderChanged();
    // On an active object OnCreate runs before Add returns, so class and owner must be set by now.
    // On an inactive one nothing runs yet, which Copy relies on.
    Activate(component);
    return component;
}

void SceneObject::Remove(Component& component) {
    const auto found =
        std::ranges::find_if(_components, [&](const auto& own) { return own.get() == &component; });
    if (found == _components.end()) return;
    component.MarkGone();
    // The component stays in memory until EndFrame, which calls OnDisable and OnDestroy, so it may
    // remove itself from one of its own callbacks.
    _scene._goneComponents.push_back(std::move(*found));
    _components.erase(found);
    _scene.OrderChanged();
}

// Moves the object without telling its rectangle, as RectTransform::Refresh needs. A new z also
// changes the drawing order, so the order version grows.
void SceneObject::PlaceAt(Vec3 position) {
    if (position == _position) return;
    if (position.z != _position.z) _scene.OrderChanged();
    _position = position;
    Moved();
}

void SceneObject::SetLocalPosition(Vec3 position) {
    PlaceAt(position);
    // Fits the anchored position to the new place; otherwise the next Refresh would put the object
    // back.
    if (_rect) _rect->TakePosition(position.XY());
}

void SceneObject::SetLocalRotation(float degrees) {
    if (_rotation == degrees) return;
    _rotation = degrees;
    Moved();
}

void SceneObject::SetLocalScale(Vec2 scale) {
    if (_scale == scale) return;
    _scale = scale;
    Moved();
}

void SceneObject::Moved() {
    // An object's transform is known only if those of all its parents are. World keeps this rule
    // by asking the parent first, and it allows the walk to stop here.
    if (!_isWorldKnown) return;  // then nothing below is known either
    _isWorldKnown = false;
    for (const auto& child : _children) child->Moved();
}

const Affine& SceneObject::World() const {
    if (!_isWorldKnown) {
        const Affine own = Affine::Of(_position.XY(), _rotation, _scale);
        _world = _parent ? _parent->World() * own : own;
        _isWorldKnown = true;
    }
    return _world;
}

Vec3 SceneObject::WorldPosition() const {
    float z = 0;
    // Depth is a plain sum that no scale or rotation touches: z 1 under a parent at z 5 gives 6.
    for (const SceneObject* object = this; object; object = object->_parent) z += object->_position.z;
    return {World().origin, z};
}

void SceneObject::SetWorldPosition(Vec3 position) {
    if (!_parent) return SetLocalPosition(position);
    SetLocalPosition({_parent->ToLocal(position.XY()), position.z - _parent->WorldPosition().z});
}

float SceneObject::WorldRotation() const {
    float degrees = 0;
    // Summed and not read from the matrix, so that full turns survive: 300 under 100 gives 400.
    for (const SceneObject* object = this; object; object = object->_parent) degrees += object->_rotation;
    return degrees;
}

Vec2 SceneObject::WorldScale() const {
    Vec2 scale{1, 1};
    for (const SceneObject* object = this; object; object = object->_parent) scale = scale * object->_scale;
    return scale;
}

RectTransform& SceneObject::AddRect() {
    if (!_rect) {
        _rect = std::make_unique<RectTransform>(*this);
        // Starts from the object's present place, so that adding a rectangle doesn't move it.
        _rect->TakePosition(_position.XY());
    }
    return *_rect;
}

namespace {

/// Calls `redirect` for every link in the field, also inside lists and records.
void RedirectLinks(const TypeInfo& type, void* value, const CopiedObjects& copies) {
    switch (type.kind) {
        case TypeKind::Link: {
            const auto& link = static_cast<const LinkInfo&>(type);
            if (link.redirect) link.redirect(value, copies);
            break;
        }
        case TypeKind::List: {
            const auto& list = static_cast<const ListInfo&>(type);
            const TypeInfo& element = list.element();
            // Lists of plain values hold nothing to redirect and are skipped without a look at
            // each element.
            if (element.kind != TypeKind::Link && element.kind != TypeKind::Record) break;
            for (size_t i = 0; i < list.count(value); ++i) {
                RedirectLinks(element, const_cast<void*>(list.at(value, i)), copies);
            }
            break;
        }
        case TypeKind::Record:
            for (const FieldInfo& field : static_cast<const RecordInfo&>(type).fields) {
                RedirectLinks(field.type(), field.In(value), copies);
            }
            break;
        default:
            break;
    }
}

}  // namespace

// Works in two passes, because a link may lead to an object that is copied later. The first builds
// all objects and copies the fields, whose links still lead to the originals; the second redirects
// them once the map is complete.
SceneObject& SceneObject::Copy(SceneObject* parent) const {
    CopiedObjects copies;
    const auto copyTree = [&](const auto& self, const SceneObject& original, SceneObject& copy) -> void {
        copies.Add(original, copy);
        copy._position = original._position;
        copy._rotation = original._rotation;
        copy._scale = original._scale;
        if (original._rect) {
            RectTransform& rect = copy.AddRect();
            rect.SetAnchors(original._rect->AnchorMin(), original._rect->AnchorMax());
            rect.SetPivot(original._rect->Pivot());
            rect.SetSizeDelta(original._rect->SizeDelta());
            rect.SetAnchoredPosition(original._rect->AnchoredPosition());
        }
        for (const auto& component : original._components) {
            // Added in the original order, by which CopiedObjects finds the counterpart of a
            // component.
            Component& made = copy.Add(*component->_class);
            for (const FieldInfo& field : component->_class->fields->fields) {
                field.type().copy(field.In(static_cast<void*>(&made)),
                                  field.In(static_cast<void*>(component.get())));
            }
        }
        for (const auto& child : original._children) {
            SceneObject& childCopy = copy.AddChild(child->_name);
            // Written directly: everything above is switched off, so there is no activity to
            // refresh.
            childCopy._isActiveSelf = child->_isActiveSelf;
            self(self, *child, childCopy);
        }
    };
    // Built while switched off, so that no component wakes before its fields are there.
    SceneObject& copy = _scene.Create(_name + "(Clone)", nullptr);
    // The object has no components yet, so switching it off calls none of their callbacks.
    copy.SetActive(false);
    copyTree(copyTree, *this, copy);
    for (const auto& child : copy.GetAllBelow<Component>()) {
        for (const FieldInfo& field : child->_class->fields->fields) {
            RedirectLinks(field.type(), field.In(static_cast<void*>(child)), copies);
        }
    }
    // Placed in the tree before it wakes, so that OnCreate finds the final parent. If the original
    // is switched off itself, the copy stays off and its components are not yet created.
    copy.SetParent(parent, KeepPlace::Local);
    copy.SetActive(_isActiveSelf);
    return copy;
}

void SceneObject::Destroy(float seconds) {
    if (IsGone()) return;
    if (seconds > 0) {
        // The list holds a Ref, so if the object is destroyed earlier, EndFrame just drops the
        // entry. When the time has come, EndFrame calls Destroy again without a delay.
        _scene._doomed.push_back({*this, _scene.Engine().clock->Time() + seconds});
        return;
    }
    // Marks all below as well, so a later Destroy on a child returns at the top and the child
    // stays with its parent.
    AnswerGone();
    _scene.OrderChanged();
    auto& siblings = _parent ? _parent->_children : _scene._roots;
    const auto self = std::ranges::find_if(siblings, [this](const auto& o) { return o.get() == this; });
    // Only ownership moves here. The object lives on until EndFrame, so it may destroy itself from
    // a callback.
    _scene._gone.push_back(std::move(*self));
    siblings.erase(self);
}

void SceneObject::AnswerGone() {
    MarkGone();
    for (const auto& component : _components) component->MarkGone();
    for (const auto& child : _children) child->AnswerGone();
}

void SceneObject::CallDestroyed() {
    // Set first, so that Activate refuses whatever the callbacks add or enable from here on.
    _isActive = false;
    for (size_t i = 0; i < _components.size(); ++i) {
        Component& component = *_components[i];
        Deactivate(component);
        // A component whose object was at no time active had no OnCreate and so gets no OnDestroy.
        if (component._isCreated) Guard(component._class->name, [&] { component.OnDestroy(); });
    }
    for (size_t i = 0; i < _children.size(); ++i) _children[i]->CallDestroyed();
}

}  // namespace vantrel
