#include "game/people/support/rate_us_popup.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "game/people/support/rate_us_feature.h"

namespace vantrel {

void RateUsPopupController::OnViewLoaded() {
    GetFeature<RateUsFeature>()->SetSeen();
    for (size_t i = 0; i < View()->_stars.size(); ++i)
        Listen(View()->_stars[i]->OnValueChanged, [this, i](bool) { StarSelected(i); });
}

void RateUsPopupController::StarSelected(size_t index) {
    PlaySound("sfx_star");
    for (size_t i = 0; i < View()->_stars.size(); ++i) {
        View()->_stars[i]->SetOnSilently(i <= index);
        View()->_stars[i]->SetInteractable(false);
    }
    if (!GetFeature<RateUsFeature>()->OnStarsGiven(static_cast<int>(index) + 1)) return View()->Close();
    constexpr float untilItIsRead = 2;
    View()->_question->Translate("Thank you! The koi are dancing.");
    View()->Engine().tweens->DelayedCall(View(), untilItIsRead, [this] { View()->Close(); });
}

void RateUsFeedbackPopupController::OnViewLoaded() {
    Listen(View()->_sendBtn, [this] {
        ShowLoadingScreen();
        GetFeature<RateUsFeature>()->SubmitFeedback(View()->_feedbackTxt->Text(),
                                                    WhileAlive([this](const Result& result) {
                                                        HideLoadingScreen();
                                                        if (result.Success()) View()->Close();
                                                    }));
    });
}

}  // namespace vantrel
