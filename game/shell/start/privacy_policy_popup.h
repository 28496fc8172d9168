#pragma once

#include "framework/core/config.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

struct PrivacyPolicyConfig : BaseFeatureConfig {
    std::string PrivacyPolicyUrl;
};
BOOST_DESCRIBE_STRUCT(PrivacyPolicyConfig, (BaseFeatureConfig), (PrivacyPolicyUrl))

class PrivacyPolicyPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _continueBtn, _privacyPolicyBtn;

    BOOST_DESCRIBE_CLASS(PrivacyPolicyPopupView, (BasePopupView), (_continueBtn, _privacyPolicyBtn), (), ())
};

/// Asks for consent. There is no way past it, and it comes at each start until the player has agreed, then
/// never again.
class PrivacyPolicyPopupController : public BasePopupController<PrivacyPolicyPopupView> {
public:
    explicit PrivacyPolicyPopupController(Done onAccepted) : _onAccepted(std::move(onAccepted)) {
        DefaultAssetName = "PrivacyPolicyPopup";
    }

    /// Asks, unless consent was given before, which it reports within the call.
    static void Ask(ServiceResolver& services, Done onAccepted);

protected:
    void OnViewLoaded() override;

private:
    Done _onAccepted;
};

}  // namespace vantrel
