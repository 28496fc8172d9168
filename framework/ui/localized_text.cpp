#include "framework/ui/localized_text.h"

#include "framework/core/running_services.h"

namespace vantrel {

std::string Localized(const std::string& key, const std::vector<std::string>& values) {
    auto* texts = RunningServices::Find<LocalizationService>();
    return texts ? texts->Translate(key, values) : key;
}

std::string Localized(const std::string& key, const std::vector<Variable>& variables) {
    auto* texts = RunningServices::Find<LocalizationService>();
    return texts ? texts->Translate(key, variables) : key;
}

void LocalizedKey::Say(std::string key, std::vector<std::string> values, std::vector<Variable> variables) {
    _disableLocalization = false;
    _localizationKey = std::move(key);
    _localizationStringVariables = std::move(values);
    _localizationVariables = std::move(variables);
    Update();
}

void LocalizedKey::FollowLanguage() {
    if (auto* texts = RunningServices::Find<LocalizationService>()) {
        _languageChanges = texts->OnChangedLanguage.Add([this] { Update(); });
    }
    Update();
}

void LocalizedKey::Update() {
    if (_localizationKey.empty() || _disableLocalization) return;
    Show(_localizationVariables.empty() ? Localized(_localizationKey, _localizationStringVariables)
                                        : Localized(_localizationKey, _localizationVariables));
}

}  // namespace vantrel
