/*
 * Checks and sends a player's letter to the support. The settings' event opens the window for it;
 * the window checks the address with IsEmailAddress and hands the letter to Submit, which posts it
 * with the login's signed options. The answer goes to the caller first and then to the player as a
 * message.
 */
#include "game/people/support/contact_us_feature.h"

#include <algorithm>

#include "framework/net/http_service.h"
#include "framework/popups/popup_service.h"
#include "game/ground/states/state_ids.h"
#include "game/lobby/settings/settings_feature.h"
#include "game/people/support/contact_us_popup.h"
#include "game/player/login/login_service.h"

namespace vantrel {

namespace {

struct ContactUsRequest {
    std::string email, subject, body;
};
BOOST_DESCRIBE_STRUCT(ContactUsRequest, (), (email, subject, body))

struct ContactUsResponse {
    // Stays false unless the answer sets it, so arrival has to be confirmed.
    bool success = false;
};
BOOST_DESCRIBE_STRUCT(ContactUsResponse, (), (success))

bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
bool IsLetterOrDigit(char c) { return IsLetter(c) || (c >= '0' && c <= '9'); }
/// Whether it belongs to a name: letters of other scripts too, which take several bytes.
bool IsWordOrHyphen(char c) {
    // The cast matters where char is signed: there a byte such as 0xC3, the first of "ü" in UTF-8,
    // would be negative and fail the comparison.
    return IsLetterOrDigit(c) || c == '_' || c == '-' || static_cast<unsigned char>(c) >= 0x80;
}

/// The parts between the dots. None when one of them is empty or has a character that can't be in there.
std::vector<std::string> PartsOf(std::string_view text) {
    // Begins with one empty part, so an empty text has a gap and gives none. "mail.org" gives two
    // parts, "mail..org" none.
    std::vector<std::string> parts(1);
    for (const char c : text) {
        if (c == '.') {
            parts.emplace_back();
        } else if (IsWordOrHyphen(c)) {
            parts.back() += c;
        } else {
            return {};
        }
    }
    const bool hasGap = std::ranges::any_of(parts, [](const auto& part) { return part.empty(); });
    return hasGap ? std::vector<std::string>() : parts;
}

}  // namespace

// Splits at the first "@". A second one ends up in the host, where PartsOf refuses it, and the
// missing parts then fail the size check.
bool IsEmailAddress(const std::string& text) {
    const size_t at = text.find('@');
    if (at == std::string::npos) return false;
    const std::vector<std::string> name = PartsOf(std::string_view(text).substr(0, at));
    std::vector<std::string> host = PartsOf(std::string_view(text).substr(at + 1));
    if (name.empty() || host.size() < 2) return false;
    // A name of a single character must be a letter: "a" passes, "7" does not.
    if (name.size() == 1 && name[0].size() == 1 && !IsLetter(name[0][0])) return false;
    // Copied before it is removed, since a reference to it would dangle.
    const std::string country = host.back();
    host.pop_back();
    return country.size() >= 2 && country.size() <= 24 && IsLetter(country[0]) &&
           std::ranges::all_of(country, [](char c) { return IsLetterOrDigit(c) || c == '-'; }) &&
           std::ranges::all_of(
               host, [](const std::string& part) { return part.size() >= 2 && IsLetterOrDigit(part[0]); });
}

void ContactUsFeature::Initialize() {
    Listen(GetFeature<SettingsFeature>()->OnSupportWanted, [this] { ShowContactUsPopup(); });
}

void ContactUsFeature::ShowContactUsPopup() {
    // A long letter is not thrown away by a touch beside it.
    GetService<PopupService>()->ShowNew<ContactUsPopupController>(PopupDisplayMode::OnTopShowPrevious,
                                                                  {.CloseOnBlockerClick = false});
}

void ContactUsFeature::ShowMessagePopup(const std::string& title, const std::string& description) {
    auto* popups = GetService<PopupService>();
    // Whoever has left the letter may be in the middle of a level by now.
    const StateChecker overPopup(StateId::Gameplay, [popups] { return popups->IsActiveAnyPopup(); });
    popups->ShowNew<ContactUsMessagePopupController>(PopupDisplayMode::OnTopShowPrevious,
                                                     {.AllowedStates = {StateId::Lobby, overPopup}}, title,
                                                     description);
}

void ContactUsFeature::Submit(const ContactModel& model, Done onComplete) {
    auto* login = GetService<LoginService>();
    HTTPOptions options = login->SignedOptions();
    options.priority = RequestPriority::High;
    GetService<HTTPService>()->Post<ContactUsRequest, ContactUsResponse>(
        login->SupportUrl(), {.email = model.Email, .subject = model.Reason, .body = model.Body},
        [this, onComplete = std::move(onComplete)](const APIResponse<ContactUsResponse>& response) {
            // Both are needed: the request can succeed while the server says that it did not keep
            // the letter.
            const bool hasArrived = response.Success() && response.Data.success;
            // Comes before the message, so that the window can take away its loading screen and
            // close before the message opens on top.
            Report(onComplete, hasArrived ? Result() : Result::Failure("failed to send the support message"));
            if (hasArrived)
                ShowMessagePopup("Thank you!", "Your message is kept.");
            else
                ShowMessagePopup("Not sent", "Your message didn’t reach us. Please try again later.");
        },
        std::move(options));
}

}  // namespace vantrel
