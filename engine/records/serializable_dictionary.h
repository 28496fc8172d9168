#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/records/type_of.h"

namespace vantrel {

/// A dictionary that keeps the order in which its keys came. Stored as {"keys":[…],"values":[…]}.
template <class K, class V>
class SerializableDictionary {
public:
    /// Some have an entry for each day.
    static constexpr FieldNote fieldNotes[] = {{.field = "keys", .most = 100'000},
                                               {.field = "values", .most = 100'000}};

    const std::vector<K>& Keys() const { return keys; }
    const std::vector<V>& Values() const { return values; }

    /// The value under a key, none for a key that is not there.
    V* Find(const K& key) {
        const auto found = std::ranges::find(keys, key);
        return found == keys.end() ? nullptr : &values[static_cast<size_t>(found - keys.begin())];
    }
    /// The value under a key, made when it is missing.
    V& operator[](const K& key) {
        if (V* known = Find(key)) return *known;
        keys.push_back(key);
        return values.emplace_back();
    }

    std::string Fault() const {
        if (keys.size() != values.size()) {
            return "there are " + std::to_string(keys.size()) + " keys and " + std::to_string(values.size()) +
                   " values after deserialization. Make sure that both key and value types are serializable.";
        }
        std::vector<K> sorted = keys;
        std::ranges::sort(sorted);
        return std::ranges::adjacent_find(sorted) == sorted.end() ? "" : "a key is there twice";
    }

private:
    std::vector<K> keys;
    std::vector<V> values;

    BOOST_DESCRIBE_CLASS(SerializableDictionary, (), (), (), (keys, values))
};

}  // namespace vantrel
