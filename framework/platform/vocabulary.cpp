#include "framework/platform/vocabulary.h"

#include "engine/records/json.h"

namespace vantrel {

bool ReadVocabulary(std::string_view json, VocabularyData& data, std::string* error) {
    if (!FromJson(json, data, error)) return false;
    if (data.LocalizedStrings.empty() && error) *error = "it has no texts";
    return !data.LocalizedStrings.empty();
}

std::string_view FaultOfBraces(std::string_view text) {
    int open = 0;
    size_t lastOpen = std::string::npos;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '{') {
            ++open;
            lastOpen = i;
        } else if (text[i] == '}') {
            if (lastOpen != std::string::npos && lastOpen + 1 == i)
                return "incorrect brackets order, empty variable";
            --open;
        }
        if (open < 0 || open > 1) return "incorrect brackets order";
    }
    return open == 0 ? "" : "incorrect brackets count";
}

}  // namespace vantrel
