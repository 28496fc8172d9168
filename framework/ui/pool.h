#pragma once

#include <deque>

#include "engine/scene/scene_object.h"

namespace vantrel {

/// An object pool: copies of a template that are used again and again, such as effects, trails, rows of a
/// list.
template <class T>
class Pool {
public:
    /// `itemPrefab` is the template, which is switched off. Items are handed out under `parent`.
    Pool(T& itemPrefab, SceneObject& parent, int capacity) : _itemPrefab(itemPrefab), _parentObject(parent) {
        itemPrefab.Object().SetActive(false);
        for (int i = 0; i < capacity; ++i) _itemsQueue.push_back(Copy());
    }
    ~Pool() {
        for (const Ref<T>& item : _itemsQueue) {
            if (item) item->Object().Destroy();
        }
    }
    Pool(const Pool&) = delete;

    size_t Count() const { return _itemsQueue.size(); }

    /// The item that has rested longest, switched on; a new one when none rests.
    T& GetNext() {
        Ref<T> item;
        while (!item && !_itemsQueue.empty()) {
            item = _itemsQueue.front();
            _itemsQueue.pop_front();
        }
        if (!item) item = Copy();
        item->Object().SetActive(true);
        return *item;
    }
    void Return(T& item) {
        item.Object().SetActive(false);
        if (_parentObject && item.Object().Parent() != _parentObject.Get())
            item.Object().SetParent(_parentObject.Get());
        _itemsQueue.push_back(item);
    }

private:
    Ref<T> Copy() { return _itemPrefab->Object().Copy(_parentObject.Get()).template Get<T>(); }

    Ref<T> _itemPrefab;
    Ref<SceneObject> _parentObject;
    std::deque<Ref<T>> _itemsQueue;
};

}  // namespace vantrel
