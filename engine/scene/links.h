#pragma once

#include <string_view>
#include <unordered_map>
#include <utility>

#include "engine/records/type_of.h"
#include "engine/scene/scene_object.h"

namespace vantrel {

struct Sprite;
class AudioClip;

/// Where the links of a view file lead to.
class LinkSource {
public:
    virtual ~LinkSource() = default;
    virtual SceneObject* FindObject(std::string_view path) = 0;
    virtual const Sprite* FindSprite(std::string_view name) = 0;
    virtual const AudioClip* FindSound(std::string_view name) = 0;
};

/// What became of each object while a tree was copied.
class CopiedObjects {
public:
    void Add(const SceneObject& original, SceneObject& copy) { _copies.emplace(&original, &copy); }
    /// The copy of an object. None for what lies outside the copied tree: links to it stay as they are.
    SceneObject* Find(const SceneObject& original) const {
        const auto found = _copies.find(&original);
        return found == _copies.end() ? nullptr : found->second;
    }
    /// The same component on the copied object.
    Component* Find(const Component& original) const;

private:
    std::unordered_map<const SceneObject*, SceneObject*> _copies;
};

/// A field `Ref<T>` links to the first component of that class on an object, or to the object itself.
template <class T>
struct CustomType<Ref<T>> {
    static const LinkInfo& Get() {
        static const LinkInfo info{
            detail::Basics<Ref<T>>(TypeKind::Link),
            TypeName<T>(),
            [](void* field, LinkSource& source, std::string_view path) {
                SceneObject* object = source.FindObject(path);
                T* target = nullptr;
                if constexpr (std::is_same_v<T, SceneObject>) {
                    target = object;
                } else if (object) {
                    target = object->Get<T>();
                }
                *static_cast<Ref<T>*>(field) = target;
                return target != nullptr;
            },
            [](const void* field) { return static_cast<bool>(*static_cast<const Ref<T>*>(field)); },
            [](const void* field) -> SceneObject* {
                T* target = static_cast<const Ref<T>*>(field)->Get();
                if constexpr (std::is_same_v<T, SceneObject>) {
                    return target;
                } else {
                    return target ? &target->Object() : nullptr;
                }
            },
            [](void* field, const CopiedObjects& copies) {
                Ref<T>& ref = *static_cast<Ref<T>*>(field);
                if (!ref) return;
                if (auto* copy = copies.Find(*ref)) ref = static_cast<T*>(copy);
            }};
        return info;
    }
};

template <>
struct CustomType<const Sprite*> {
    static const LinkInfo& Get();
};

template <>
struct CustomType<const AudioClip*> {
    static const LinkInfo& Get();
};

}  // namespace vantrel
