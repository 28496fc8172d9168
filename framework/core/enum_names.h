#pragma once

#include <optional>
#include <string_view>

#include "engine/records/type_of.h"

namespace vantrel {

/// The member's name as it is written in the code; empty for a value without a member.
template <class E>
std::string_view EnumName(E value) {
    for (const EnumInfo::Name& name : static_cast<const EnumInfo&>(TypeOf<E>()).names) {
        if (name.value == static_cast<int64_t>(value)) return name.name;
    }
    return {};
}

/// Finds the member of that name. The letter case counts.
template <class E>
std::optional<E> EnumFromName(std::string_view text) {
    for (const EnumInfo::Name& name : static_cast<const EnumInfo&>(TypeOf<E>()).names) {
        if (name.name == text) return static_cast<E>(name.value);
    }
    return std::nullopt;
}

}  // namespace vantrel
