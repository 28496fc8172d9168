#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/records/type_of.h"

namespace vantrel {

/// The keys of a sound text that the record, and those in it, would skip, in their order. Others may write
/// more than we read, but in our own files such a key is a slip of the pen.
std::vector<std::string> FindUnknownKeys(std::string_view text, const TypeInfo& type, void* record);

template <class T>
std::vector<std::string> FindUnknownKeys(std::string_view text) {
    T record;
    return FindUnknownKeys(text, TypeOf<T>(), &record);
}

}  // namespace vantrel
