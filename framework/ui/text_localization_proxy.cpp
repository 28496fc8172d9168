#include "framework/ui/text_localization_proxy.h"

#include "framework/core/running_services.h"

namespace vantrel {

void TextLocalizationProxy::Translate(std::string key, std::vector<std::string> values) {
    _localizationKey = std::move(key);
    _localizationStringVariables = std::move(values);
    Update();
}

void TextLocalizationProxy::OnEnable() {
    if (!_target) _target = Object().Get<Label>();
    if (auto* texts = RunningServices::Find<LocalizationService>())
        _languageChanges = texts->OnChangedLanguage.Add([this] { Update(); });
    Update();
}

void TextLocalizationProxy::Update() {
    if (_target && !_localizationKey.empty())
        _target->SetText(Localized(_localizationKey, _localizationStringVariables));
}

}  // namespace vantrel
