#include "framework/ui/localized_text.h"

#include "framework/core/running_services.h"

namespace vantrel {

std::string Localized(const std::string& key, const std::vector<std::string>& values) {
    auto* texts = RunningServices::Find<LocalizationService>();
    return texts ? texts->Translate(key, values) : key;
}

void ExtendedText::Translate(std::string key, std::vector<std::string> values) {
    _localizationKey = std::move(key);
    _variables = std::move(values);
    Update();
}

void ExtendedText::Translate(std::string key, std::vector<TextVariable> variables) {
    _localizationKey = std::move(key);
    _variables = std::move(variables);
    Update();
}

void ExtendedText::OnEnable() {
    if (auto* texts = RunningServices::Find<LocalizationService>()) {
        _languageChanges = texts->OnChangedLanguage.Add([this] { Update(); });
    }
    Update();
}

void ExtendedText::Update() {
    if (_localizationKey.empty()) return;
    auto* texts = RunningServices::Find<LocalizationService>();
    if (!texts) return SetText(_localizationKey);
    SetText(std::visit([&](const auto& variables) { return texts->Translate(_localizationKey, variables); },
                       _variables));
}

}  // namespace vantrel
