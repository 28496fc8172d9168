#pragma once

#include <string>
#include <string_view>

#include "engine/records/type_of.h"

namespace vantrel {

// JSON of any described record: keys are the field names in the order of their list, enumerations are numbers,
// 64-bit numbers stay exact. Reading skips unknown keys and keeps the default of missing ones.

std::string ToJson(const TypeInfo& type, const void* value);

/// A text that is broken, too deep or of the wrong shape gives false and an error, and changes nothing.
bool FromJson(std::string_view text, const TypeInfo& type, void* value, std::string* error = nullptr);

template <class T>
std::string ToJson(const T& value) {
    return ToJson(TypeOf<T>(), &value);
}

template <class T>
bool FromJson(std::string_view text, T& value, std::string* error = nullptr) {
    T read = value;
    if (!FromJson(text, TypeOf<T>(), &read, error)) return false;
    value = std::move(read);
    return true;
}

}  // namespace vantrel
