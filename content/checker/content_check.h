#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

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

    /// All of them. It needs the packed content, since views link to pictures, sounds and each other.
    static std::vector<std::string> FindFaults(const std::filesystem::path& content,
                                               const std::filesystem::path& packed);

    void CheckTexts();
    /// Checks colours, clips, sounds and music.
    void CheckLookAndSound();
    void CheckConfigurations();
    void CheckServer();
    /// Checks what the code beside the content says to players.
    void CheckCode();
    void CheckViews(Runtime& runtime);
    /// Checks the settings that have to fit a view: players could never finish the garden otherwise.
    void CheckGardens(Runtime& runtime);
    void CheckFortune(Runtime& runtime);

    /// What is wrong, each as "content/config/ZenBoostConfig.json:12: …".
    const std::vector<std::string>& Faults() const { return _faults; }

private:
    /// Turns JSON into JSON by way of a record: what the record doesn't know is gone then.
    using Reader = std::function<std::string(const std::string& text, std::string* error)>;
    /// Looks for what can be read and yet can't be meant.
    using Look = std::function<void(ContentCheck&, const Value&)>;

    void Check(const std::filesystem::path& file, const Reader& reader, const std::vector<Look>& looks = {});
    void FindLost(const Value& written, const Value& kept);
    void CheckSense(const Value& value);
    void CheckGift(const Value& gift);
    void CheckWords(const Value& value);
    void CheckVocabulary(const Value& vocabulary);
    void CheckCycle(const Value& cycle);
    void CheckPrices(const Value& features);
    void CheckProducts(const Value& features);
    void CheckLetters(const Value& letters);
    void CheckWordsOfLetter(const Value& letter);
    void CheckQuests(const Value& quests);
    void CheckMoments(const Value& vibrations);
    void CheckGarden(const Value& garden, Runtime& runtime);
    void Fault(const Value::Map::value_type& entry, const std::string& what);
    /// Notes what is wrong with what an object says under a key; without one, at its beginning.
    void Fault(const Value& object, std::string_view key, const std::string& what);
    void Fault(const std::string& error);

    const std::filesystem::path _content;
    const KnownNames _names;
    Languages _languages;
    std::filesystem::path _file;       ///< that is being read
    const LinedText* _text = nullptr;  ///< its text
    std::vector<std::string> _faults;
};

}  // namespace vantrel
