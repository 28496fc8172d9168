#pragma once

#include <string>
#include <string_view>

#include "engine/records/type_of.h"

namespace vantrel {

// JSON of any described record: keys are the field names in the order of their list, enumerations are
// numbers, 64-bit numbers stay exact. Reading skips unknown keys and keeps the default of missing ones; an
// enumeration may also be given by name, and a small record as the list of its values: [3, 4].

/// What a text is for decides which fields it has and how secrets look in it.
enum class Purpose { Store, Send, Log };

std::string ToJson(const TypeInfo& type, const void* value, Purpose purpose = Purpose::Store,
                   bool isIndented = false);

/// Reads a value. False, with an error, for a text that is broken, too deep or of the wrong shape. The value
/// is then half read: throw it away.
bool FromJson(std::string_view text, const TypeInfo& type, void* value, std::string* error = nullptr);

/// The same for what the game has kept in the player's folder, which somebody else may have changed since.
/// What is beyond a field's limits is clamped, so that no saved game is thrown away.
bool FromSaved(std::string_view text, const TypeInfo& type, void* value, std::string* error = nullptr);

template <class T>
std::string ToJson(const T& value, Purpose purpose = Purpose::Store) {
    return ToJson(TypeOf<T>(), &value, purpose);
}

/// The record as people read it in a log: every field, with secrets masked.
template <class T>
std::string ToLogText(const T& value) {
    return ToJson(value, Purpose::Log);
}

/// Changes only the fields that the text names, and none when it is broken.
template <class T>
bool FromJson(std::string_view text, T& value, std::string* error = nullptr) {
    T read = value;
    if (!FromJson(text, TypeOf<T>(), &read, error)) return false;
    value = std::move(read);
    return true;
}
template <class T>
bool FromSaved(std::string_view text, T& value, std::string* error = nullptr) {
    T read = value;
    if (!FromSaved(text, TypeOf<T>(), &read, error)) return false;
    value = std::move(read);
    return true;
}

}  // namespace vantrel
