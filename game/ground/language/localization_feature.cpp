/*
 * Chooses the game's language at the start, remembers a player's choice and runs the popup for
 * changing it. `Initialize` takes the saved language, else the device's, with English as the last
 * resort, and hands it to `LocalizationService`. In the popup a toggle calls `SetLanguage`, which
 * saves and applies the choice, and `ShowChoice` then sets the toggles from the feature's state.
 * While the service isn't working, the feature neither changes the language nor shows the popup.
 */
#include "game/ground/language/localization_feature.h"

#include <cctype>
#include <cstdlib>

#include "engine/storage/preferences.h"
#include "framework/platform/localization_service.h"
#include "framework/popups/popup_service.h"

namespace vantrel {

namespace {

constexpr const char* SELECTED_LANGUAGE = "selected_language";

/// Players' choices are saved as places in this list, so none may move, not even those out of order.
constexpr std::string_view Languages =
    "AA AB AE AF AG AK AM AN AR AS AV AY AZ BA BE BUGBH BI BM BN BO BR BS BG CA CE CH CO CR CS CU CV CY DA "
    "DE DV DZ EE EL EN "
    "EO ES ET EU FA FF FI FJ FO FR FY GA GD GL GN GU GV HA HE HI HO HR HT HU HY HZ IA ID IE IG II IK IO IS "
    "IT IU IW JA JV KA "
    "KG KI KJ KK KL KM KN KO KR KS KU KV KW KY LA LB LG LI LN LO LT LU LV MG MH MI MK ML MN MR MS MT MY NA "
    "NB ND NE NG NL NN "
    "NO NR NV NY OC OJ OM OR OS PA PI PL PS PT QU RM RN RO RU RW SA SC SD SE SG SH SI SK SL SM SN SO SQ SR "
    "SS ST SU SV SW TA "
    "TE TG TH TI TK TL TN TO TR TS TT TW TY UG UK UR UZ VE VI VO WA WO XH YI YO ZA ZH ZU ";
// A place holds two letters and a space, or three letters without one, as "BUG" at number 15. The
// list ends with a space too, so its size divides evenly.
constexpr size_t Width = 3;

std::string SystemLocale() {
    // The first variable that is set and not empty wins, in the order of precedence that POSIX
    // gives them.
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        if (const char* locale = std::getenv(name); locale && *locale) return locale;
    }
    return {};
}

}  // namespace

std::string LocalizationFeature::LanguageOf(int number) {
    // The range check comes before the cast is used as an index, so the -1 for "nothing saved"
    // gives an empty string. Number 2 starts at offset 6 and gives "AE".
    if (number < 0 || static_cast<size_t>(number) >= Languages.size() / Width) return {};
    const std::string_view entry = Languages.substr(static_cast<size_t>(number) * Width, Width);
    return std::string(entry.substr(0, entry.find(' ')));
}

int LocalizationFeature::NumberOf(std::string_view language) {
    for (int number = 0; static_cast<size_t>(number) < Languages.size() / Width; ++number) {
        if (LanguageOf(number) == language) return number;
    }
    return -1;
}

std::string LocalizationFeature::DeviceLanguage(std::string_view locale) {
    // Cuts off territory, encoding and modifier: "de_DE.UTF-8" gives "DE". "C" or an empty locale
    // isn't in the list and ends as "EN".
    std::string language(locale.substr(0, locale.find_first_of("_-.@")));
    for (char& letter : language)
        letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
    return NumberOf(language) >= 0 ? language : "EN";
}

std::string LocalizationFeature::DeviceLanguage() { return DeviceLanguage(SystemLocale()); }

void LocalizationFeature::Initialize() {
    auto* texts = GetService<LocalizationService>();
    if (!texts->IsWorking()) return;
    _language = LanguageOf(_preferences.GetInt(SELECTED_LANGUAGE, -1));
    if (_language.empty()) _language = DeviceLanguage();
    // Also covers a saved language that the service doesn't speak. The fallback isn't saved, so
    // the next start decides afresh.
    if (!texts->Speaks(_language)) _language = "EN";
    texts->SetLanguage(_language);
}

void LocalizationFeature::SetLanguage(const std::string& language) {
    auto* texts = GetService<LocalizationService>();
    if (!texts->IsWorking()) return;
    _language = language;
    // A language outside the list is saved as -1, so it holds for this session and the next start
    // follows the device.
    _preferences.SetInt(SELECTED_LANGUAGE, NumberOf(language));
    _preferences.Save();
    texts->SetLanguage(language);
}

void LocalizationFeature::ShowLocalizationPopup() {
    if (!GetService<LocalizationService>()->IsWorking()) return;
    GetService<PopupService>()->ShowNew<LocalizationPopupController>(PopupDisplayMode::Regular);
}

void LocalizationPopupController::OnViewLoaded() {
    ShowChoice();
    auto* texts = GetService<LocalizationService>();
    for (const Ref<LanguageToggleView>& row : View()->_languages) {
        // The rows may be newer than this game, which can't read the texts of a language that is new.
        row->Object().SetActive(texts->Speaks(row->_language));
        // The lambda keeps its own copy of the language, so it doesn't need the row when the
        // toggle fires.
        Listen(row->_toggle->OnValueChanged, [this, language = row->_language](bool isOn) {
            if (isOn) GetFeature<LocalizationFeature>()->SetLanguage(language);
            ShowChoice();  // exactly one is on, also after a tap on that one
        });
    }
}

void LocalizationPopupController::ShowChoice() {
    const std::string& chosen = GetFeature<LocalizationFeature>()->Language();
    // Set silently because the toggles' own listener calls this method.
    for (const Ref<LanguageToggleView>& row : View()->_languages)
        row->_toggle->SetOnSilently(row->_language == chosen);
}

}  // namespace vantrel
