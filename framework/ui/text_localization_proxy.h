#pragma once

#include "framework/ui/localized_text.h"

namespace vantrel {

/// Lets a plain label say its key in the player's language, as an `ExtendedText` does by itself. The label is
/// its own object's, unless it names another.
class TextLocalizationProxy : public Component {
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
    Ref<Label> _target;
    std::vector<std::string> _localizationStringVariables;
    std::vector<Variable> _localizationVariables;  ///< or these
    Subscription _languageChanges;

public:
    static constexpr FieldNote fieldNotes[] = {{"_target", MayBeUnset}};

private:
    BOOST_DESCRIBE_CLASS(TextLocalizationProxy, (Component), (), (),
                         (_localizationKey, _target, _localizationStringVariables, _localizationVariables))
};

}  // namespace vantrel
