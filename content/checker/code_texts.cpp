/*
 * Reads C++ source as plain text and picks out the string literals handed to three translating
 * functions. `TextsInCode` searches the file once for each function name, so the results are
 * grouped by function and not sorted by line. `TextsOfCall` then walks the first argument from the
 * opening parenthesis. A file that can't be read gives no texts.
 */
#include "content/checker/code_texts.h"

#include <algorithm>

#include "engine/records/json.h"
#include "engine/records/value.h"
#include "engine/storage/files.h"

namespace vantrel {

namespace {

struct Quoted {
    size_t start;
    std::string text;
};

/// The texts in the first argument of the call that opens here: both of a choice, but none that is only
/// compared. A long text goes on in the next line.
std::vector<Quoted> TextsOfCall(std::string_view code, size_t open) {
    std::vector<Quoted> texts;
    size_t textEnd = 0;
    int depth = 0;
    for (size_t i = open; i < code.size(); ++i) {
        if (code[i] == '(' || code[i] == '{') ++depth;
        if (code[i] == ')' || code[i] == '}') --depth;
        // For `Localized(a == "x" ? "Yes" : "No", 3)` the walk ends at the comma, with "Yes" and
        // "No" found and "x" left out. A comma in inner brackets is at depth 2 and doesn't end it.
        if (depth == 0 || (depth == 1 && code[i] == ',')) break;
        if (code[i] != '"') continue;
        const size_t start = i++;
        while (i < code.size() && code[i] != '"') i += code[i] == '\\' ? 2 : 1;
        Value text;
        FromJson(code.substr(start, i + 1 - start), text);
        const std::string_view before = code.substr(0, start);
        // `textEnd` is 0 until a literal has been read. Nothing but blanks since then means that
        // this one continues it.
        if (textEnd && before.find_first_not_of(" \n", textEnd) == before.npos)
            texts.back().text += text.Text();
        else if (!text.Text().empty() && !before.ends_with("== "))
            texts.push_back({start, std::string(text.Text())});
        textEnd = i + 1;
    }
    return texts;
}

}  // namespace

std::vector<CodeText> TextsInCode(const std::filesystem::path& file) {
    std::vector<CodeText> texts;
    const std::string code = ReadFile(file).value_or("");
    for (const std::string_view call : {"Localized(", "Translate(", "AlertMessage("}) {
        for (size_t at = code.find(call); at != code.npos; at = code.find(call, at + 1)) {
            for (auto& [start, text] : TextsOfCall(code, at + call.size() - 1)) {
                const auto line = 1 + std::count(code.data(), code.data() + start, '\n');
                texts.push_back({file.string() + ":" + std::to_string(line), std::move(text)});
            }
        }
    }
    return texts;
}

}  // namespace vantrel
