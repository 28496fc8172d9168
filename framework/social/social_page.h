#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"

namespace vantrel {

class ServiceResolver;

class SocialPageView : public BasePopupView {
public:
    Ref<ExtendedText> _question;
    Ref<ExtendedButton> _continueButton;

    BOOST_DESCRIBE_CLASS(SocialPageView, (BasePopupView), (_question, _continueButton), (), ())
};

/// A page of the friends network, on which the player says yes or no. It is shown in the game, so that nobody
/// needs a browser, or waits behind one.
class SocialPageController : public BasePopupController<SocialPageView> {
public:
    SocialPageController(std::string page, std::string who);

    /// Shows the page above everything, the loading screen too. Whoever closes it says no.
    static void Show(ServiceResolver& services, const std::string& page, const std::string& who,
                     std::function<void(bool isWilling)> onAnswer);

protected:
    void OnViewLoaded() override;

private:
    const std::string _page, _who;
    bool _isWilling = false;
};

}  // namespace vantrel
