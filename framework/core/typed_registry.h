#pragma once

#include <algorithm>
#include <memory>
#include <typeindex>
#include <vector>

namespace vantrel {

/// Owns one object for each type key and remembers the order in which they came. The key may be an interface
/// that the common base knows nothing of.
template <class Base>
class TypedRegistry {
public:
    /// Adds an object. False, and nothing is kept, when the key is taken.
    template <class Key>
    bool Add(std::shared_ptr<Key> object) {
        if (Find<Key>()) return false;
        Key* asKey = object.get();
        _entries.push_back({typeid(Key), std::move(object), asKey});
        return true;
    }

    template <class Key>
    Key* Find() const {
        const std::type_index key = typeid(Key);
        for (const Entry& entry : _entries) {
            if (entry.key == key) return static_cast<Key*>(entry.asKey);
        }
        return nullptr;
    }

    template <class Key>
    void Remove() {
        const std::type_index key = typeid(Key);
        std::erase_if(_entries, [&](const Entry& entry) { return entry.key == key; });
    }

    /// Visits all of them in the order of arrival, those that `visit` adds included.
    template <class Visit>
    void ForEach(Visit visit) const {
        for (size_t i = 0; i < _entries.size(); ++i) {
            const std::shared_ptr<Base> object = _entries[i].object;
            visit(*object);
        }
    }

    void Clear() { _entries.clear(); }

private:
    struct Entry {
        std::type_index key;
        std::shared_ptr<Base> object;
        void* asKey;
    };

    std::vector<Entry> _entries;
};

}  // namespace vantrel
