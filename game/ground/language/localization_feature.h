#pragma once

#include <string>

#include "engine/ui/toggle.h"
#include "framework/core/feature_resolver.h"
#include "framework/popups/popup_controller.h"

namespace vantrel {

class Preferences;

/// Knows and changes the game's language: the one that the player has chosen, else the device's, where the
/// game speaks it.
class LocalizationFeature : public BaseFeature {
public:
    explicit LocalizationFeature(Preferences& preferences) : _preferences(preferences) {}

    /// The language as two letters, such as "EN".
    const std::string& Language() const { return _language; }
    /// Changes the language, and with it every text on the screen.
    void SetLanguage(const std::string& language);
    void ShowLocalizationPopup();

    /// The place of a language in a fixed list, as which the player's choice is saved. -1 for one that is not
    /// in it.
    static int NumberOf(std::string_view language);
    /// The language at a place in that list, empty for a number that stands for none.
    static std::string LanguageOf(int number);
    /// The language of the device out of its system's name for it: "de_DE.UTF-8" is "DE". English for
    /// whatever names no language.
    static std::string DeviceLanguage(std::string_view locale);
    /// The language of this device.
    static std::string DeviceLanguage();

protected:
    void Initialize() override;

private:
    Preferences& _preferences;
    std::string _language = "EN";
};

/// A language to choose from, by its own name.
class LanguageToggleView : public BaseView {
public:
    Ref<Toggle> _toggle;
    std::string _language;

    BOOST_DESCRIBE_CLASS(LanguageToggleView, (BaseView), (_toggle, _language), (), ())
};

class LocalizationPopupView : public BasePopupView {
public:
    std::vector<Ref<LanguageToggleView>> _languages;

    BOOST_DESCRIBE_CLASS(LocalizationPopupView, (BasePopupView), (_languages), (), ())
};

class LocalizationPopupController : public BasePopupController<LocalizationPopupView> {
public:
    LocalizationPopupController() { DefaultAssetName = "LocalizationPopup"; }

protected:
    void OnViewLoaded() override;

private:
    void ShowChoice();
};

}  // namespace vantrel
