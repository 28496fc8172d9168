#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/records/type_of.h"

namespace vantrel {

/// Anything that JSON or MessagePack can say, for data whose shape is not known beforehand.
class Value {
public:
    using List = std::vector<Value>;
    using Map = std::vector<std::pair<std::string, Value>>;  ///< keeps its order

    Value() = default;
    Value(bool value) : _value(value) {}
    template <std::integral T>
    requires(!std::same_as<T, bool>) Value(T value) : _value(static_cast<int64_t>(value)) {}
    Value(double value) : _value(value) {}
    Value(std::string value) : _value(std::move(value)) {}
    Value(std::string_view value) : _value(std::string(value)) {}
    Value(const char* value) : _value(std::string(value)) {}
    Value(List value) : _value(std::move(value)) {}
    Value(Map value) : _value(std::move(value)) {}

    bool IsNone() const { return _value.index() == 0; }
    /// The value as that type, none when it is something else.
    template <class T>
    const T* As() const {
        return std::get_if<T>(&_value);
    }
    template <class T>
    T* As() {
        return std::get_if<T>(&_value);
    }
    /// The number, whole or not.
    double Number(double otherwise = 0) const {
        if (const auto* whole = As<int64_t>()) return static_cast<double>(*whole);
        const auto* number = As<double>();
        return number ? *number : otherwise;
    }
    std::string_view Text(std::string_view otherwise = {}) const {
        const auto* text = As<std::string>();
        return text ? std::string_view(*text) : otherwise;
    }
    bool IsTrue() const { return As<bool>() && *As<bool>(); }
    /// The entry of a map, none when there is none. Of a key that a text gives twice, the last one counts.
    const Value* Find(std::string_view key) const {
        const auto* map = As<Map>();
        if (!map) return nullptr;
        const auto found =
            std::find_if(map->rbegin(), map->rend(), [key](const auto& entry) { return entry.first == key; });
        return found == map->rend() ? nullptr : &found->second;
    }
    /// The entry of a map, made when it is missing; anything else becomes a map first.
    Value& operator[](std::string_view key) {
        if (!As<Map>()) _value = Map();
        if (const Value* known = Find(key)) return const_cast<Value&>(*known);
        return As<Map>()->emplace_back(std::string(key), Value()).second;
    }
    bool operator==(const Value&) const = default;

private:
    std::variant<std::monostate, bool, int64_t, double, std::string, List, Map> _value;
};

template <>
struct CustomType<Value> {
    static const TypeInfo& Get() {
        static constexpr TypeInfo info = detail::Basics<Value>(TypeKind::Value);
        return info;
    }
};

}  // namespace vantrel
