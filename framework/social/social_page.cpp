#include "framework/social/social_page.h"

#include "framework/controllers/controller_factory.h"
#include "framework/core/service_resolver.h"
#include "framework/popups/popup_service.h"

namespace vantrel {

/// The question in the network's words.
static std::string QuestionOf(const std::string& page) {
    if (page == "login")
        return "You are {0} here. Vantrel would like to know your name, your picture and which of your "
               "friends play too.";
    if (page == "apprequests") return "Your invitation goes to {0}.";
    if (page == "share") return "{0} will see this.";
    return "Do you want to buy this?";
}

SocialPageController::SocialPageController(std::string page, std::string who)
    : _page(std::move(page)), _who(std::move(who)) {
    DefaultAssetName = "SocialPage";
}

void SocialPageController::Show(ServiceResolver& services, const std::string& page, const std::string& who,
                                std::function<void(bool isWilling)> onAnswer) {
    const auto controller = services.Resolve<ControllerFactory>()->Create<SocialPageController>(page, who);
    controller->Closed = [shown = controller.get(), onAnswer] { onAnswer(shown->_isWilling); };
    // An answer must not be a slip of the finger.
    services.Resolve<PopupService>()->Show(
        controller, PopupDisplayMode::OnTopShowPrevious,
        {.OverrideSortingLayerName = SortingLayer::System, .CloseOnBlockerClick = false});
}

void SocialPageController::OnViewLoaded() {
    View()->_question->Translate(QuestionOf(_page), {_who});
    Listen(View()->_continueButton, [this] {
        _isWilling = true;
        View()->Close();
    });
}

}  // namespace vantrel
