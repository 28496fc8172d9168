#pragma once

#include <string>
#include <string_view>

#include "engine/records/type_of.h"

namespace vantrel {

// MessagePack of any described record, for the game's servers: maps keyed by the field names, nil for what is
// absent. The same rules as in json.h hold.

std::string ToMessagePack(const TypeInfo& type, const void* value);
bool FromMessagePack(std::string_view bytes, const TypeInfo& type, void* value, std::string* error = nullptr);

template <class T>
std::string ToMessagePack(const T& value) {
    return ToMessagePack(TypeOf<T>(), &value);
}

template <class T>
bool FromMessagePack(std::string_view bytes, T& value, std::string* error = nullptr) {
    T read = value;
    if (!FromMessagePack(bytes, TypeOf<T>(), &read, error)) return false;
    value = std::move(read);
    return true;
}

}  // namespace vantrel
