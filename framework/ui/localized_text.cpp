#include "framework/ui/localized_text.h"

#include "framework/core/running_services.h"

namespace vantrel {

std::string Localized(const std::string& key, const std::vector<std::string>& values) {
    auto* texts = RunningServices::Find<LocalizationService>();
    return texts ? texts->Translate(key, values) : key;
}

void ExtendedText::Translate(std::string key, std::vector<std::string> values) {
    _disableLocalization = false;
    _localizationKey = std::move(key);
    _localizationStringVariables = std::move(values);
    Update();
}

void ExtendedText::OnEnable() {
    if (auto* texts = RunningServices::Find<LocalizationService>()) {
        _languageChanges = texts->OnChangedLanguage.Add([this] { Update(); });
    }
    Update();
}

void ExtendedText::Update() {
    if (_localizationKey.empty() || _disableLocalization) return;
    auto* texts = RunningServices::Find<LocalizationService>();
    SetText(texts ? texts->Translate(_localizationKey, _localizationStringVariables) : _localizationKey);
}

}  // namespace vantrel
