#pragma once

#include <map>
#include <string_view>

#include "engine/records/value.h"

namespace vantrel {

/// Calls for each entry of each map in a value, from the outside in.
template <class F>
void ForEachEntry(const Value& value, const F& call) {
    if (const auto* list = value.As<Value::List>()) {
        for (const Value& element : *list) ForEachEntry(element, call);
    } else if (const auto* map = value.As<Value::Map>()) {
        for (const auto& entry : *map) {
            call(entry);
            ForEachEntry(entry.second, call);
        }
    }
}

/// A text that people have written, and the line in which each of its entries stands, for messages about
/// mistakes.
class LinedText {
public:
    /// A text that is no JSON has no content.
    explicit LinedText(std::string_view text);
    LinedText(const LinedText&) = delete;

    const Value& Content() const { return _content; }
    /// The line of an entry, which is one of any map in the content.
    int LineOf(const Value::Map::value_type& entry) const { return _lines.at(&entry); }

private:
    Value _content;
    std::map<const Value::Map::value_type*, int> _lines;
};

}  // namespace vantrel
