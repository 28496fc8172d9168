#include "framework/platform/localization_service.h"

#include <algorithm>

#include "engine/storage/preferences.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/core/debugger.h"
#include "framework/platform/vocabulary.h"

namespace vantrel {

namespace {

std::string Trimmed(const std::string& text) {
    const size_t first = text.find_first_not_of(" \t\r\n"), last = text.find_last_not_of(" \t\r\n");
    return first == std::string::npos ? "" : text.substr(first, last - first + 1);
}

}  // namespace

std::string FormatVariables(const std::string& text, const std::vector<Variable>& variables) {
    if (text.find_first_of("{}") == std::string::npos) return text;
    if (const std::string_view fault = FaultOfBraces(text); !fault.empty()) {
        Debugger::LogError(fault, text);
        return {};
    }
    std::string result;
    for (size_t i = 0; i < text.size();) {
        if (text[i] != '{') {
            result += text[i++];
            continue;
        }
        const size_t end = text.find('}', i);
        const std::string name = Trimmed(text.substr(i + 1, end - i - 1));
        const auto found = std::ranges::find_if(variables, [&](const auto& v) { return v.Key == name; });
        if (found == variables.end())
            Debugger::LogError("can't SubstituteVariable", "Variable Name: \"" + name + "\"");
        result += found == variables.end() ? name : found->Value;
        i = end + 1;
    }
    return result;
}

bool LocalizationService::IsWorking() const { return IsEnabled() && !GetConfig()->VocabularyInfos.empty(); }

bool LocalizationService::Speaks(const std::string& language) const {
    const auto& infos = Config().VocabularyInfos;
    return std::ranges::any_of(infos, [&](const VocabularyInfo& info) { return info.Language == language; });
}

void LocalizationService::LoadSelectedOrDefaultLanguage(Done onCompleted) {
    if (!IsInitialized()) return Report(onCompleted, Result::Failure("there are no languages"));
    if (onCompleted) _onLoadLanguageCompleted.push_back(std::move(onCompleted));
    SetLanguage(_preferences.GetText(Config().LastSelectedLanguagePlayerPrefKey, Config().DefaultLanguage));
}

void LocalizationService::SetLanguage(std::string language) {
    if (!IsInitialized()) return;
    const auto& infos = Config().VocabularyInfos;
    const auto find = [&] {
        return std::ranges::find_if(infos, [&](const auto& info) { return info.Language == language; });
    };
    auto info = find();
    if (info == infos.end()) {
        Debugger::LogError("no such language in config", "lang: " + language);
        language = Config().DefaultLanguage;
        info = find();
        if (info == infos.end()) return;
    }
    _selectedLanguage = language;
    if (const auto loaded = _vocabularies.find(language); loaded != _vocabularies.end())
        return MakeCurrent(loaded->second);
    if (!_languagesRequestedToLoad.insert(language).second) return;
    const auto found = std::make_shared<const std::string*>();
    GetService<AssetBundlesService>()->LoadText(
        "texts", info->Asset, "",
        [found](const std::string& text, std::string* error) {
            VocabularyData data;
            *found = &text;
            return ReadVocabulary(text, data, error);
        },
        [this, language, found, asset = info->Asset](const Result& result) {
            Loaded(language, asset, {result, *found});
        });
}

void LocalizationService::Loaded(const std::string& language, const std::string& asset,
                                 const ResultOf<const std::string*>& text) {
    if (IsDisposed()) return;
    VocabularyData data;
    std::string error;
    if (text.Failed() || !ReadVocabulary(*text.Data, data, &error)) {
        Debugger::LogError("exception when loading VocabularyData", text.Failed() ? text.ToString() : error);
        _languagesRequestedToLoad.erase(language);  // the next choice tries again
        if (language != _selectedLanguage) return;
        const auto waiting = std::exchange(_onLoadLanguageCompleted, {});
        for (const Done& done : waiting)
            Report(done, Result::Failure("the vocabulary of " + language + " can't be loaded"));
        return;
    }
    // Newer texts may lack what this game still asks for, which comes from its own.
    VocabularyData all;
    const std::string* own = GetService<AssetBundlesService>()->FindOwnText("texts", asset);
    if (own && own != text.Data) ReadVocabulary(*own, all, nullptr);
    std::ranges::move(data.LocalizedStrings, std::back_inserter(all.LocalizedStrings));
    _vocabularies[language] = MakeVocabulary(language, all);
    if (language == _selectedLanguage) MakeCurrent(_vocabularies[language]);
}

void LocalizationService::SetTexts(const std::string& language, const VocabularyData& data) {
    _selectedLanguage = language;
    MakeCurrent(_vocabularies[language] = MakeVocabulary(language, data));
}

std::shared_ptr<const LocalizationService::Vocabulary> LocalizationService::MakeVocabulary(
    const std::string& language, const VocabularyData& data) {
    const auto vocabulary = std::make_shared<Vocabulary>();
    vocabulary->language = language;
    for (const LocalizedString& entry : data.LocalizedStrings) vocabulary->texts[entry.Key] = entry.Value;
    return vocabulary;
}

void LocalizationService::MakeCurrent(const std::shared_ptr<const Vocabulary>& vocabulary) {
    _currentVocabulary = vocabulary;
    _preferences.SetText(Config().LastSelectedLanguagePlayerPrefKey, vocabulary->language);
    const auto waiting = std::exchange(_onLoadLanguageCompleted, {});
    for (const Done& done : waiting) Report(done);
    OnChangedLanguage.Raise();
}

std::string LocalizationService::Translate(const std::string& key, const std::vector<Variable>& variables) {
    if (!_currentVocabulary) return FormatVariables(key, variables);
    const auto found = _currentVocabulary->texts.find(key);
    if (found != _currentVocabulary->texts.end()) return FormatVariables(found->second, variables);
    if (!key.empty())
        Debugger::LogError("no word in vocabulary",
                           "key: " + key + " language: " + _currentVocabulary->language);
    return FormatVariables(key, variables);
}

std::string LocalizationService::Translate(const std::string& key, const std::vector<std::string>& values) {
    std::vector<Variable> variables;
    for (size_t i = 0; i < values.size(); ++i) variables.push_back({std::to_string(i), values[i]});
    return Translate(key, variables);
}

}  // namespace vantrel
