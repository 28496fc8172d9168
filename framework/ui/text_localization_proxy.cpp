#include "framework/ui/text_localization_proxy.h"

#include "engine/scene/scene_object.h"
#include "framework/core/running_services.h"

namespace vantrel {

void TextLocalizationProxy::Say(std::string key, std::vector<std::string> values,
                                std::vector<Variable> variables) {
    _localizationKey = std::move(key);
    _localizationStringVariables = std::move(values);
    _localizationVariables = std::move(variables);
    Update();
}

void TextLocalizationProxy::OnEnable() {
    if (!_target) _target = Object().Get<Label>();
    if (auto* texts = RunningServices::Find<LocalizationService>())
        _languageChanges = texts->OnChangedLanguage.Add([this] { Update(); });
    Update();
}

void TextLocalizationProxy::Update() {
    if (!_target || _localizationKey.empty()) return;
    _target->SetText(_localizationVariables.empty()
                         ? Localized(_localizationKey, _localizationStringVariables)
                         : Localized(_localizationKey, _localizationVariables));
}

}  // namespace vantrel
