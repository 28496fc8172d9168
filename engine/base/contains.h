#pragma once

namespace vantrel {

/// Whether one of the elements equals the value.
template <class List, class Value>
bool Contains(const List& list, const Value& value) {
    for (const auto& element : list) {
        if (element == value) return true;
    }
    return false;
}

}  // namespace vantrel
