#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "content/checker/game_rules.h"
#include "content/checker/known_names.h"
#include "content/checker/sources.h"

namespace vantrel {

class LinedText;
class Runtime;

/// Reads what people write in content/ as the game does, and tells what the game would pass over: a misspelt
/// name leaves a value at what the code says, and the price is 0 without a word.
class ContentCheck {
public:
    explicit ContentCheck(std::filesystem::path content);
    ContentCheck(const ContentCheck&) = delete;

    /// All of them. It needs the packed content, since views link to pictures, sounds and each other.
    static std::vector<std::string> FindFaults(const std::filesystem::path& content,
                                               const std::filesystem::path& packed);

    /// Texts that have other words in English than in their key. That is no fault, but whoever reads the key
    /// in a view or in code reads something else than players do.
    static std::vector<std::string> FindRewordedTexts(const std::filesystem::path& content);

    void CheckTexts();
    /// Checks colours, clips, sounds and music.
    void CheckLookAndSound();
    void CheckConfigurations();
    void CheckServer();
    /// Checks what the rules for drawing levels leave to their author's eye.
    void CheckLevels();
    /// Checks what the code beside the content says to players.
    void CheckCode();
    void CheckViews(Runtime& runtime);
    /// Checks that players can choose each language that has texts.
    void CheckLanguages(Runtime& runtime);
    /// Checks the settings that have to fit a view.
    void CheckWhatViewsShow(Runtime& runtime);

    /// What is wrong, each as "content/config/ZenBoostConfig.json:12: …".
    const std::vector<std::string>& Faults() const { return _faults; }

private:
    /// Turns JSON into JSON by way of a record: what the record doesn't know is gone then.
    using Reader = std::function<std::string(const std::string& text, std::string* error)>;
    /// Looks for what can be read and yet can't be meant.
    using Look = std::function<void(const Value& text)>;

    void Check(const std::filesystem::path& file, const Reader& reader, const Look& look = {});
    /// `isStart` says that this is what players begin with, where 0 means none of it.
    void FindLost(const Value& written, const Value& kept, bool isStart = false);
    void CheckStep(const Value& written, const Value& kept);
    void CheckSense(const Value& value);
    void CheckGift(const Value& gift, bool isStart);
    void CheckWords(const Value& value);
    void CheckVocabulary(const Value& vocabulary);
    void Fault(const Value::Map::value_type& entry, const std::string& what);
    void Fault(const Value& object, std::string_view key, const std::string& what);
    void Fault(const std::string& error);

    const std::filesystem::path _content;
    const KnownNames _names;
    const Complain _complain = [this](const Value& object, std::string_view key, const std::string& what) {
        Fault(object, key, what);
    };
    Languages _languages;
    std::filesystem::path _file;       ///< that is being read
    const LinedText* _text = nullptr;  ///< its text
    std::vector<std::string> _faults;
};

}  // namespace vantrel
