#pragma once

#include <cstddef>
#include <iterator>

namespace vantrel {

/// Reads a text for a parser, and notes how far it has come.
struct TrackingIterator {
    using iterator_category = std::input_iterator_tag;
    using value_type = char;
    using difference_type = std::ptrdiff_t;
    using pointer = const char*;
    using reference = const char&;

    const char& operator*() const { return *at; }
    TrackingIterator& operator++() {
        *furthest = ++at;
        return *this;
    }
    bool operator==(const TrackingIterator& other) const { return at == other.at; }
    bool operator!=(const TrackingIterator& other) const { return at != other.at; }

    const char* at;
    const char** furthest;
};

}  // namespace vantrel
