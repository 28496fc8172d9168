#include "content/checker/sources.h"

#include <algorithm>

namespace vantrel {

namespace fs = std::filesystem;

std::vector<fs::path> FilesIn(const fs::path& folder, std::string_view extension) {
    std::vector<fs::path> files;
    std::error_code none;
    for (const auto& entry : fs::recursive_directory_iterator(folder, none)) {
        if (entry.path().extension() == extension) files.push_back(entry.path());
    }
    std::ranges::sort(files);
    return files;
}

std::vector<std::string_view> TextsIn(const Value& value) {
    std::vector<std::string_view> texts;
    if (!value.Text().empty()) texts.push_back(value.Text());
    if (const auto* list = value.As<Value::List>()) {
        for (const Value& element : *list) {
            if (!element.Text().empty()) texts.push_back(element.Text());
        }
    }
    return texts;
}

const Value::List& ListIn(const Value& value, std::string_view key) {
    static const Value::List none;
    const Value* found = value.Find(key);
    const auto* list = found ? found->As<Value::List>() : nullptr;
    return list ? *list : none;
}

int64_t NumberIn(const Value& value, std::string_view key) {
    const Value* found = value.Find(key);
    return found ? static_cast<int64_t>(found->Number()) : 0;
}

std::string_view TextIn(const Value& value, std::string_view key) {
    const Value* found = value.Find(key);
    return found ? found->Text() : std::string_view();
}

void FindRepeated(const Value& value, const TellOfEntry& tell) {
    if (const auto* list = value.As<Value::List>()) {
        for (const Value& element : *list) FindRepeated(element, tell);
    } else if (const auto* map = value.As<Value::Map>()) {
        for (const auto& entry : *map) {
            if (value.Find(entry.first) != &entry.second)
                tell(entry, "\"" + entry.first + "\" stands here twice, and only the last one counts");
            FindRepeated(entry.second, tell);
        }
    }
}

bool IsKnown(const Languages& languages, std::string_view key) {
    return std::ranges::any_of(
        languages, [&](const auto& language) { return language.second.contains(std::string(key)); });
}

std::multiset<std::string> VariablesOf(const std::string& text) {
    std::multiset<std::string> variables;
    for (size_t at = text.find('{'); at != text.npos; at = text.find('{', at + 1)) {
        std::string name = text.substr(at + 1, text.find('}', at) - at - 1);
        std::erase(name, ' ');
        variables.insert(std::move(name));
    }
    return variables;
}

}  // namespace vantrel
