#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/math.h"
#include "engine/render/drawable.h"

namespace vantrel {

class CanvasGroup;
class RectMask;
class SortingGroup;

/// Everything that is seen, sorted from back to front. Sorted anew only when the scene's order has changed.
class DrawOrder {
public:
    struct Entry {
        Drawable* drawable;
        int16_t fade, clip;  ///< in the lists below, -1 for none
        int16_t snapshot;    ///< a number from 0 on, -1 for none
    };
    struct FadeGroup {
        const CanvasGroup* group;
        int outer;  ///< the group around it, -1 for none
    };
    struct ClipArea {
        const RectMask* mask;
        int outer;
    };

    void Refresh(Scene& scene);

    const std::vector<Entry>& Entries() const { return _entries; }
    const std::vector<FadeGroup>& Fades() const { return _fades; }
    const std::vector<ClipArea>& Clips() const { return _clips; }
    int SnapshotCount() const { return _snapshotCount; }

    /// False where a mask hides the point.
    bool IsWithinClips(int clip, Vec2 world) const;
    /// Whether the groups above let this entry take a touch.
    bool BlocksTouches(const Entry& entry) const;

    // Called by the components while the scene is walked.
    void Add(Drawable& drawable) { _own.push_back(&drawable); }
    void OpenGroup(const SortingGroup& group) { _ownGroup = &group; }
    void Fade(const CanvasGroup& group);
    void Clip(const RectMask& mask);
    void Freeze();

private:
    struct Key {
        int layer = 0;
        int64_t order = 0;
        float z = 0;
        bool operator<(const Key& other) const {
            if (layer != other.layer) return layer < other.layer;
            if (order != other.order) return order < other.order;
            return z > other.z;  // the smaller one lies in front
        }
    };
    /// One drawable, or the run of entries that a finished group has become.
    struct Item {
        Key key;
        uint32_t sequence;
        uint32_t first, count;
    };
    struct Surroundings {
        int16_t fade = -1, clip = -1, snapshot = -1;
        bool inTreeOrder = false;
    };

    void Walk(SceneObject& object, float z);
    void Flatten(size_t firstItem, bool inTreeOrder);

    const Scene* _scene = nullptr;
    uint64_t _version = 0;
    std::vector<Entry> _entries, _runs, _flat;
    std::vector<Item> _items;
    std::vector<FadeGroup> _fades;
    std::vector<ClipArea> _clips;
    int16_t _snapshotCount = 0;

    Surroundings _around;
    std::vector<Drawable*> _own;  ///< of the object that is being walked
    const SortingGroup* _ownGroup = nullptr;
};

}  // namespace vantrel
