#pragma once

#include <string>
#include <vector>

#include "engine/text/label.h"
#include "framework/platform/localization_service.h"

namespace vantrel {

/// A text in the player's language, for whoever has no label for it.
std::string Localized(const std::string& key, const std::vector<std::string>& values = {});
std::string Localized(const std::string& key, const std::vector<Variable>& variables);

/// A key that is shown in the player's language, and anew when the language changes.
class LocalizedKey {
public:
    void Translate(std::string key, std::vector<std::string> values = {}) {
        Say(std::move(key), std::move(values), {});
    }
    void Translate(std::string key, std::vector<Variable> variables) {
        Say(std::move(key), {}, std::move(variables));
    }

protected:
    virtual ~LocalizedKey() = default;
    void FollowLanguage();
    void LeaveLanguage() { _languageChanges.End(); }

private:
    virtual void Show(std::string text) = 0;
    void Say(std::string key, std::vector<std::string> values, std::vector<Variable> variables);
    void Update();

    std::string _localizationKey;
    bool _disableLocalization = false;  ///< the label keeps its text until somebody gives it a key
    std::vector<std::string> _localizationStringVariables;
    std::vector<Variable> _localizationVariables;  ///< or these
    Subscription _languageChanges;

    BOOST_DESCRIBE_CLASS(LocalizedKey, (), (), (),
                         (_localizationKey, _disableLocalization, _localizationStringVariables,
                          _localizationVariables))
};

/// A label with a text in the player's language.
class ExtendedText : public Label, public LocalizedKey {
public:
    void OnEnable() override { FollowLanguage(); }
    void OnDisable() override { LeaveLanguage(); }

private:
    void Show(std::string text) override { SetText(std::move(text)); }

    BOOST_DESCRIBE_CLASS(ExtendedText, (Label, LocalizedKey), (), (), ())
};

}  // namespace vantrel
