#pragma once

#include <functional>
#include <string>

#include "engine/base/event.h"
#include "engine/records/type_of.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"

namespace vantrel {

/// What a player writes to those who make the game.
struct ContactModel {
    std::string FullName, Email, Reason, Body;
};

/// Letters of players, which go to the support as tickets.
class ContactUsFeature : public BaseFeature {
public:
    void ShowContactUsPopup();
    /// Over whatever is shown. Both are keys of texts.
    void ShowMessagePopup(const std::string& title, const std::string& description);
    /// Thanks the player at once. Should the letter get lost after all, the player hears of it.
    void Submit(const ContactModel& model);

protected:
    void Initialize() override;

private:
    Subscription _wishes;
};

/// Whether it looks like one; only the letter itself can tell if it is.
bool IsEmailAddress(const std::string& text);

}  // namespace vantrel
