#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/records/value.h"

namespace vantrel {

class ComponentRegistry;

// The words that a view's text is made of; view_files.h says what they mean.

/// Whether a key is the name of a component's class: only these begin with a capital letter.
bool IsClassName(std::string_view key);
/// Whether a key says something of the object itself, besides its components; any other key is a parameter of
/// the file that it uses.
bool IsOwnKey(std::string_view key);
/// Whether a key can be said of an object that is there already.
bool IsChange(std::string_view key);
/// Whether a value is a parameter, such as "$title".
bool IsParameter(const Value& value);
/// The entries of a map; there are none in anything else.
const Value::Map& Entries(const Value* value);

/// A mistake in a view's text that the game would silently ignore.
struct ViewSlip {
    const Value::Map::value_type* entry;
    std::string what;
};
/// Finds all slips in a view. `textOf` gives the text of another view, to see which parameters it takes; none
/// when there is no such view.
std::vector<ViewSlip> FindViewSlips(const Value& view, const ComponentRegistry& classes,
                                    const std::function<const Value*(std::string_view name)>& textOf);

}  // namespace vantrel
