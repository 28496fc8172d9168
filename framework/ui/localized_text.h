#pragma once

#include <string>
#include <vector>

#include "engine/text/label.h"
#include "framework/platform/localization_service.h"

namespace vantrel {

/// A text in the player's language, for whoever has no label for it.
std::string Localized(const std::string& key, const std::vector<std::string>& values = {});
std::string Localized(const std::string& key, const std::vector<Variable>& variables);

/// A label that says its key in the player's language, and says it anew when the language changes.
class ExtendedText : public Label {
public:
    void Translate(std::string key, std::vector<std::string> values = {}) {
        Say(std::move(key), std::move(values), {});
    }
    void Translate(std::string key, std::vector<Variable> variables) {
        Say(std::move(key), {}, std::move(variables));
    }

    void OnEnable() override;
    void OnDisable() override { _languageChanges.End(); }

private:
    void Say(std::string key, std::vector<std::string> values, std::vector<Variable> variables);
    void Update();

    std::string _localizationKey;
    bool _disableLocalization = false;  ///< it keeps its text until somebody gives it a key
    std::vector<std::string> _localizationStringVariables;
    std::vector<Variable> _localizationVariables;  ///< or these
    Subscription _languageChanges;

    BOOST_DESCRIBE_CLASS(ExtendedText, (Label), (), (),
                         (_localizationKey, _disableLocalization, _localizationStringVariables,
                          _localizationVariables))
};

}  // namespace vantrel
