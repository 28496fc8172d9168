#pragma once

#include <filesystem>
#include <functional>
#include <initializer_list>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/records/value.h"

namespace vantrel {

class LinedText;
class Runtime;

/// Reads what people write in content/ as the game does, and tells what the game would pass over: a misspelt
/// name leaves a value at what the code says, and the price is 0 without a word.
class ContentCheck {
public:
    explicit ContentCheck(std::filesystem::path content);

    /// All of them. It needs the packed content, since views link to pictures, sounds and each other.
    static std::vector<std::string> FindFaults(const std::filesystem::path& content,
                                               const std::filesystem::path& packed);

    void CheckTexts();
    /// Checks clips, sounds and music.
    void CheckMotionAndSound();
    void CheckConfigurations();
    void CheckServer();
    void CheckViews(Runtime& runtime);

    /// What is wrong, each as "content/config/ZenBoostConfig.json:12: …".
    const std::vector<std::string>& Faults() const { return _faults; }

private:
    /// Turns JSON into JSON by way of a record: what the record doesn't know is gone then.
    using Reader = std::function<std::string(const std::string& text, std::string* error)>;
    /// Looks for what can be read and yet can't be meant.
    using Look = void (ContentCheck::*)(const Value&);

    void Check(const std::filesystem::path& file, const Reader& reader,
               std::initializer_list<Look> looks = {});
    void FindLost(const Value& written, const Value& kept);
    void CheckSense(const Value& value);
    void CheckWords(const Value& value);
    void CheckVocabulary(const Value& vocabulary);
    void CheckCycle(const Value& cycle);
    void CheckPrices(const Value& features);
    void Fault(const Value::Map::value_type& entry, const std::string& what);

    const std::filesystem::path _content;
    std::map<std::string, std::set<std::string>> _languages;  ///< file names, and the keys in each
    std::filesystem::path _file;                              ///< that is being read
    const LinedText* _text = nullptr;                         ///< its text
    std::vector<std::string> _faults;
};

}  // namespace vantrel
