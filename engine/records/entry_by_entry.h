#pragma once

#include <utility>
#include <vector>

#include "engine/records/type_of.h"

namespace vantrel {

/// A list that comes from somebody else's server. Each entry is read by itself: an invalid one is
/// left out and reported as an error, and all others are there.
///
///     struct InboxResponse {
///         std::optional<EntryByEntry<InboxMessageData>> messages;
///     };
///
/// For what is whole or nothing, such as the items in one letter, a plain vector is right: whatever is wrong
/// in it then costs the letter.
template <class T>
struct EntryByEntry : std::vector<T> {
    using std::vector<T>::vector;
    EntryByEntry() = default;
    EntryByEntry(std::vector<T> entries) : std::vector<T>(std::move(entries)) {}

    static constexpr bool IsReadByEntry = true;
    /// Called when the last entry is invalid.
    void LeaveOutLast() { this->pop_back(); }
};

template <class T>
struct detail::IsList<EntryByEntry<T>> : std::true_type {};

}  // namespace vantrel
