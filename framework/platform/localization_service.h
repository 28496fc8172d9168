#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "framework/core/base_service.h"
#include "framework/core/result.h"

namespace vantrel {

class Preferences;
struct VocabularyData;

struct VocabularyInfo {
    std::string Language, Asset;
};
BOOST_DESCRIBE_STRUCT(VocabularyInfo, (), (Language, Asset))

struct LocalizationConfig : BaseCommonServiceConfig {
    std::string DefaultLanguage;
    std::vector<VocabularyInfo> VocabularyInfos;
    std::string LastSelectedLanguagePlayerPrefKey = "LastSelectedLanguage";
};
BOOST_DESCRIBE_STRUCT(LocalizationConfig, (BaseCommonServiceConfig),
                      (DefaultLanguage, VocabularyInfos, LastSelectedLanguagePlayerPrefKey))

/// A value for "{name}" in a text.
struct Variable {
    std::string Key, Value;
};
BOOST_DESCRIBE_STRUCT(Variable, (), (Key, Value))

/// Turns keys into texts of the player's language. Until a vocabulary has arrived, a key is its own text.
class LocalizationService : public ConfiguredService<LocalizationConfig> {
public:
    explicit LocalizationService(Preferences& preferences) : _preferences(preferences) {}

    Event<> OnChangedLanguage;

    /// Whether there is at least one vocabulary.
    bool IsWorking() const;
    /// Whether there is a vocabulary for this language.
    bool Speaks(const std::string& language) const;
    /// Loads the language of the last run, else the default one.
    void LoadSelectedOrDefaultLanguage(Done onCompleted);
    /// Changes the language. One that does not exist falls back to the default.
    void SetLanguage(std::string language);
    /// Speaks a language with these texts from now on, for whoever works on them.
    void SetTexts(const std::string& language, const VocabularyData& data);
    const std::string& SelectedLanguage() const { return _selectedLanguage; }

    std::string Translate(const std::string& key) { return Translate(key, std::vector<Variable>()); }
    std::string Translate(const std::string& key, const std::vector<Variable>& variables);
    /// Translates a text with places for values: "{0}", "{1}" …
    std::string Translate(const std::string& key, const std::vector<std::string>& values);

private:
    struct Vocabulary {
        std::string language;
        std::map<std::string, std::string> texts;
    };

    static std::shared_ptr<const Vocabulary> MakeVocabulary(const std::string& language,
                                                            const VocabularyData& data);
    void Loaded(const std::string& language, const std::string& asset,
                const ResultOf<const std::string*>& text);
    void MakeCurrent(const std::shared_ptr<const Vocabulary>& vocabulary);

    Preferences& _preferences;
    std::map<std::string, std::shared_ptr<const Vocabulary>> _vocabularies;
    std::set<std::string> _languagesRequestedToLoad;
    std::string _selectedLanguage;
    std::shared_ptr<const Vocabulary> _currentVocabulary;
    std::vector<Done> _onLoadLanguageCompleted;
};

/// Puts the variables in. A text whose braces do not match gives nothing, with an error in the log.
std::string FormatVariables(const std::string& text, const std::vector<Variable>& variables);

}  // namespace vantrel
