#pragma once

#include <string>
#include <string_view>
#include <vector>

#include <boost/describe/class.hpp>

namespace vantrel {

/// What the code and the views ask for, and what players read in its place.
struct LocalizedString {
    std::string Key, Value;
};
BOOST_DESCRIBE_STRUCT(LocalizedString, (), (Key, Value))

/// All texts of a language, as they lie in content/texts.
struct VocabularyData {
    std::vector<LocalizedString> LocalizedStrings;

    static constexpr FieldNote fieldNotes[] = {{.field = "LocalizedStrings", .most = 100'000}};
};
BOOST_DESCRIBE_STRUCT(VocabularyData, (), (LocalizedStrings))

/// Reads the texts of a language. One without any is refused, so that whoever has older ones goes on with
/// those.
bool ReadVocabulary(std::string_view json, VocabularyData& data, std::string* error);

/// What is wrong with a text's braces, empty when nothing is.
std::string_view FaultOfBraces(std::string_view text);

}  // namespace vantrel
