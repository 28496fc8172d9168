#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/records/value.h"

namespace vantrel {

/// All files of a kind in a folder and in those below it, in their order.
std::vector<std::filesystem::path> FilesIn(const std::filesystem::path& folder,
                                           std::string_view extension = ".json");

/// The texts that a value holds: itself, or those in its list.
std::vector<std::string_view> TextsIn(const Value& value);

/// The elements of a list below a key, the number and the text there; nothing where there is none.
const Value::List& ListIn(const Value& value, std::string_view key);
int64_t NumberIn(const Value& value, std::string_view key);
std::string_view TextIn(const Value& value, std::string_view key);

/// Finds entries whose key comes again in the same map.
using TellOfEntry = std::function<void(const Value::Map::value_type& entry, const std::string& fault)>;
void FindRepeated(const Value& value, const TellOfEntry& tell);

/// What each language says for each key, by the name of its file.
using Languages = std::map<std::string, std::map<std::string, std::string>>;
/// Whether some language knows the key. If others don't, `CheckVocabulary` has told so already.
bool IsKnown(const Languages& languages, std::string_view key);

/// The names of a text's places for values: "0" for "Level {0}" and "Level { 0 }".
std::multiset<std::string> VariablesOf(const std::string& text);

}  // namespace vantrel
