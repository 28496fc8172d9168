#include "engine/render/draw_order.h"

#include <algorithm>

#include "engine/render/draw_groups.h"
#include "engine/scene/scene.h"

namespace vantrel {

void DrawOrder::Refresh(Scene& scene) {
    if (_scene == &scene && _version == scene.OrderVersion()) return;
    _scene = &scene;
    _version = scene.OrderVersion();
    _runs.clear();
    _items.clear();
    _fades.clear();
    _clips.clear();
    _snapshotCount = 0;
    _around = {};
    for (const auto& root : scene.Roots()) Walk(*root, 0);
    Flatten(0, /*inTreeOrder=*/false);
    _entries.assign(_runs.end() - _items.back().count, _runs.end());
}

void DrawOrder::Walk(SceneObject& object, float z) {
    if (!object.IsActive()) return;
    z += object.LocalPosition().z;
    const Surroundings outside = _around;
    _own.clear();
    _ownGroup = nullptr;
    for (const auto& component : object.Components()) {
        if (component->IsActive()) {
            component->JoinDrawing(*this);
        } else if (const auto* off = dynamic_cast<const SortingGroup*>(component.get());
                   off && off->HidesWhenOff()) {
            _around = outside;
            return;
        }
    }
    const SortingGroup* group = _ownGroup;
    const size_t groupStart = _items.size();
    if (group) _around.inTreeOrder = group->IsInTreeOrder();

    for (Drawable* drawable : _own) {
        const Key key =
            _around.inTreeOrder ? Key{} : Key{static_cast<int>(drawable->Layer()), drawable->Order(), z};
        _items.push_back({key, static_cast<uint32_t>(_items.size()), static_cast<uint32_t>(_runs.size()), 1});
        _runs.push_back({drawable, _around.fade, _around.clip, _around.snapshot});
    }
    for (const auto& child : object.Children()) Walk(*child, z);

    if (group) {
        Flatten(groupStart, _around.inTreeOrder);
        Item& run = _items.back();
        run.key = outside.inTreeOrder ? Key{} : Key{static_cast<int>(group->Layer()), group->Order(), z};
        run.sequence = static_cast<uint32_t>(groupStart);
    }
    _around = outside;
}

void DrawOrder::Flatten(size_t firstItem, bool inTreeOrder) {
    const auto begin = _items.begin() + static_cast<std::ptrdiff_t>(firstItem);
    const auto isBehind = [](const Item& a, const Item& b) {
        if (a.key < b.key) return true;
        return !(b.key < a.key) && a.sequence < b.sequence;
    };
    if (!inTreeOrder && !std::is_sorted(begin, _items.end(), isBehind))
        std::sort(begin, _items.end(), isBehind);

    _flat.clear();
    for (auto item = begin; item != _items.end(); ++item) {
        _flat.insert(_flat.end(), _runs.begin() + item->first, _runs.begin() + item->first + item->count);
    }
    const auto first = static_cast<uint32_t>(_runs.size()), count = static_cast<uint32_t>(_flat.size());
    _runs.insert(_runs.end(), _flat.begin(), _flat.end());
    _items.resize(firstItem);
    _items.push_back({{}, 0, first, count});
}

void DrawOrder::Fade(const CanvasGroup& group) {
    _fades.push_back({&group, group.IgnoresParentGroups() ? -1 : _around.fade});
    _around.fade = static_cast<int16_t>(_fades.size() - 1);
}

void DrawOrder::Clip(const RectMask& mask) {
    if (!mask.Object().Rect()) return;
    _clips.push_back({&mask, _around.clip});
    _around.clip = static_cast<int16_t>(_clips.size() - 1);
}

void DrawOrder::Freeze() {
    if (_around.snapshot < 0)
        _around.snapshot = _snapshotCount++;  // one within another is part of its picture
}

bool DrawOrder::IsWithinClips(int clip, Vec2 world) const {
    for (; clip >= 0; clip = _clips[static_cast<size_t>(clip)].outer) {
        const SceneObject& area = _clips[static_cast<size_t>(clip)].mask->Object();
        if (!area.Rect()->LocalBox().Contains(area.ToLocal(world))) return false;
    }
    return true;
}

bool DrawOrder::BlocksTouches(const Entry& entry) const {
    for (int fade = entry.fade; fade >= 0; fade = _fades[static_cast<size_t>(fade)].outer) {
        if (!_fades[static_cast<size_t>(fade)].group->BlocksTouches()) return false;
    }
    return true;
}

}  // namespace vantrel
