#pragma once

#include <string>

#include "engine/records/type_of.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"

namespace vantrel {

/// A player's letter to those who make the game.
struct ContactModel {
    std::string FullName, Email, Reason, Body;
};

/// Sends players' letters to the support, where they become tickets.
class ContactUsFeature : public BaseFeature {
public:
    void ShowContactUsPopup();
    /// Shows a message over the popup that is open, or else in the lobby. Both are keys of texts.
    void ShowMessagePopup(const std::string& title, const std::string& description);
    /// Sends the letter. Once it is clear whether it has arrived, the callback hears of it first, then the
    /// player.
    void Submit(const ContactModel& model, Done onComplete);

protected:
    void Initialize() override;
};

/// Whether a text looks like an address; only a letter to it can tell if it is one.
bool IsEmailAddress(const std::string& text);

}  // namespace vantrel
