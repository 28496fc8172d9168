/*
 * Resolves names within a tree of scene objects and reports references that lead nowhere. LiesAt
 * compares one object with a path, and FindAll gathers the matches from which FindPart and, level
 * by level, TreeLinks::FindObject take the first. The two checks walk the fields of components
 * instead: one asks WhatLacks about their values, the other has ForEachListener dig out calls by
 * name. PathOf names the objects in the messages.
 */
#include "engine/views/view_links.h"

#include "engine/bundles/asset_source.h"
#include "engine/scene/named_calls.h"
#include "engine/scene/scene_object.h"

namespace vantrel {

namespace {

/// Whether the way to the object, from below `above` on, ends with this path.
bool LiesAt(const SceneObject& object, std::string_view path, const SceneObject& above) {
    // Compares from the end: for "frame/title" the object must be called title and its parent
    // frame, whatever lies higher up. Without a slash, npos + 1 wraps to 0, so the whole path is
    // the name.
    const size_t slash = path.rfind('/');
    if (object.Name() != path.substr(slash + 1)) return false;
    if (slash == std::string_view::npos) return true;
    const SceneObject* parent = object.Parent();
    // `above` itself is no part of a path, so names left over when the climb gets there mean no
    // match.
    return parent && parent != &above && LiesAt(*parent, path.substr(0, slash), above);
}

void FindAll(const SceneObject& in, std::string_view path, const SceneObject& above,
             std::vector<SceneObject*>& found) {
    for (const auto& child : in.Children()) {
        // Goes on after a match, since FindPart must see a second one to report it. An object
        // comes before those below it.
        if (LiesAt(*child, path, above)) found.push_back(child.get());
        FindAll(*child, path, above, found);
    }
}

/// What a field still needs before its view can wake, empty when it has all.
std::string WhatLacks(const FieldInfo& field, const void* value) {
    const TypeInfo& type = field.type();
    if (type.kind == TypeKind::Link && !field.Is(MayBeUnset) &&
        !static_cast<const LinkInfo&>(type).isSet(value))
        return "is unset";
    if (type.kind == TypeKind::List &&
        static_cast<int64_t>(static_cast<const ListInfo&>(type).count(value)) < field.least)
        return "needs " + std::to_string(field.least) + " or more entries";
    return {};
}

/// Calls back for each call by name that a value holds.
void ForEachListener(const TypeInfo& type, const void* value,
                     const std::function<void(const NamedListener&)>& call) {
    // Asked before the kind, so that a listener is handed over whole and its own fields aren't
    // searched. Types are told apart by address, which needs one description for each type.
    if (&type == &TypeOf<NamedListener>()) {
        call(*static_cast<const NamedListener*>(value));
    } else if (type.kind == TypeKind::Record) {
        for (const FieldInfo& field : static_cast<const RecordInfo&>(type).fields)
            ForEachListener(field.type(), field.In(value), call);
    } else if (type.kind == TypeKind::List) {
        const auto& list = static_cast<const ListInfo&>(type);
        for (size_t i = 0; i < list.count(value); ++i)
            ForEachListener(list.element(), list.at(value, i), call);
    }
}

}  // namespace

std::string PathOf(const SceneObject& object, const SceneObject* above) {
    // With `above` null, or not on the way up, the path starts at the root.
    const SceneObject* parent = object.Parent();
    return parent && parent != above ? PathOf(*parent, above) + "/" + object.Name() : object.Name();
}

SceneObject* FindPart(SceneObject& above, std::string_view path, std::string& fault) {
    std::vector<SceneObject*> found;
    FindAll(above, path, above, found);
    // `fault` is written only here and never emptied, so an earlier fault outlasts a search
    // without doubles.
    if (found.size() > 1) {
        fault = "\"" + std::string(path) + "\" is both " + PathOf(*found[0], &above) + " and " +
                PathOf(*found[1], &above);
    }
    return found.empty() ? nullptr : found[0];
}

void FindUnsetLinks(const SceneObject& view, const std::set<const void*>& open,
                    std::vector<std::string>& unset) {
    for (const Component* component : view.GetAllBelow<Component>()) {
        for (const FieldInfo& field : component->Class().fields->fields) {
            const void* value = field.In(static_cast<const void*>(component));
            // `open` holds addresses of field values, so they match only while the components stay
            // where they were when it was filled.
            const std::string fault = open.contains(value) ? "" : WhatLacks(field, value);
            if (fault.empty()) continue;
            unset.push_back(PathOf(component->Object(), view.Parent()) + ": " +
                            std::string(component->Class().name) + "." + std::string(field.name) + " " +
                            fault);
        }
    }
}

void FindVainCalls(const SceneObject& view, std::vector<std::string>& vain) {
    for (const Component* component : view.GetAllBelow<Component>()) {
        for (const FieldInfo& field : component->Class().fields->fields) {
            const void* value = field.In(static_cast<const void*>(component));
            ForEachListener(field.type(), value, [&](const NamedListener& listener) {
                const SceneObject* target = listener.target.Get();
                if (target && HasNamedMethod(*target, listener.method)) return;
                vain.push_back(PathOf(component->Object(), view.Parent()) + ": " +
                               std::string(component->Class().name) + "." + std::string(field.name) + ": " +
                               (target ? target->Name() + " has no method \"" + listener.method + "\""
                                       : "\"" + listener.method + "\" needs a target"));
            });
        }
    }
}

SceneObject* TreeLinks::FindObject(std::string_view path) {
    if (path == ".") return &_from;
    // The nearest level with a match wins, and doubles farther up go unnoticed. FindPart leaves
    // out the object it starts from, so from Popup/frame/title the name "frame" is found once the
    // search stands at Popup.
    for (SceneObject* object = &_from; object; object = object->Parent()) {
        if (SceneObject* found = FindPart(*object, path, _fault)) return found;
    }
    return nullptr;
}

const Sprite* TreeLinks::FindSprite(std::string_view name) { return _assets.FindSprite(name); }
const AudioClip* TreeLinks::FindSound(std::string_view name) { return _assets.FindSound(name); }

}  // namespace vantrel
