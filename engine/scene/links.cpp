/*
 * Turns names and copied objects into pointers. Fields that hold a sprite or a clip get one static
 * LinkInfo per type, whose functions fill the field from a LinkSource and tell whether it is set.
 * Their last entry is null, so copying a tree doesn't redirect them.
 */
#include "engine/scene/links.h"

#include <algorithm>

namespace vantrel {

// Matches by position: the component at index 2 of the original leads to index 2 of the copy. Both
// must therefore hold their components in the same order, as SceneObject::Copy adds them.
Component* CopiedObjects::Find(const Component& original) const {
    const SceneObject* copy = Find(original.Object());
    if (!copy) return nullptr;
    const auto& from = original.Object().Components();
    const auto index = std::ranges::find_if(from, [&](const auto& c) { return c.get() == &original; });
    const auto position = static_cast<size_t>(index - from.begin());
    return position < copy->Components().size() ? copy->Components()[position].get() : nullptr;
}

const LinkInfo& CustomType<const Sprite*>::Get() {
    static const LinkInfo info{
        detail::Basics<const Sprite*>(TypeKind::Link),
        "Sprite",
        [](void* field, LinkSource& source, std::string_view name) {
            const Sprite*& sprite = *static_cast<const Sprite**>(field);
            // The field is written even when the name isn't found, which leaves it null.
            return (sprite = source.FindSprite(name)) != nullptr;
        },
        [](const void* field) { return *static_cast<const Sprite* const*>(field) != nullptr; },
        [](const void*) -> SceneObject* { return nullptr; },
        nullptr};
    return info;
}

const LinkInfo& CustomType<const AudioClip*>::Get() {
    static const LinkInfo info{
        detail::Basics<const AudioClip*>(TypeKind::Link),
        "AudioClip",
        [](void* field, LinkSource& source, std::string_view name) {
            const AudioClip*& clip = *static_cast<const AudioClip**>(field);
            return (clip = source.FindSound(name)) != nullptr;
        },
        [](const void* field) { return *static_cast<const AudioClip* const*>(field) != nullptr; },
        [](const void*) -> SceneObject* { return nullptr; },
        nullptr};
    return info;
}

}  // namespace vantrel
