#include "game/level/outcome/are_you_sure_popup.h"

#include <algorithm>

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "framework/ui/localized_text.h"
#include "game/level/outcome/game_over_popup.h"

namespace vantrel {

namespace {

std::string TextOf(const std::vector<LossWarning>& question) {
    const LossWarning& first = question.front();
    if (!first.text.empty()) return first.text;
    if (first.what == AtStake::NoLife) {
        return Localized(question.size() == 1 ? "This level costs no life."
                                              : "This level costs no life, but the rest would be lost.");
    }
    if (question.size() > 1 || first.count > 1) return Localized("All of this would be lost.");
    if (first.what == AtStake::TakenLife) return Localized("This level has cost a life.");
    return Localized(first.what == AtStake::Life ? "This costs a life." : "This would be lost.");
}

}  // namespace

std::vector<std::vector<LossWarning>> QuestionsOf(const std::vector<LossWarning>& losses) {
    std::vector<std::vector<LossWarning>> questions;
    for (const LossWarning& loss : losses) {
        const bool isOneOfMany = loss.text.empty() && !questions.empty();
        if (!isOneOfMany) questions.emplace_back();
        questions.back().push_back(loss);
    }
    return questions;
}

void AreYouSurePopupController::OnViewLoaded() {
    AskNext();
    Listen(View()->_giveUpButton, [this] {
        if (_asked == _questions.size()) return GiveUp();
        AskNext();
        StepAside();
    });
    // If the level is lost, this popup also offers to continue it.
    if (auto* offer = Container().GetChild<ContinueOfferController>()) {
        Listen(offer->OnPlayOn, [this] {
            Closed = {};
            View()->Close();
        });
    }
}

void AreYouSurePopupController::AskNext() {
    const std::vector<LossWarning>& question = _questions[_asked++];
    View()->_loseItemsGO->Show(question, _asked > 1);
    View()->_text->SetText(TextOf(question));
}

/// Takes the button away from a finger that goes on tapping, and has not read the next question.
void AreYouSurePopupController::StepAside() {
    constexpr float way = 160, time = 0.25f;  // a little more than a button is high
    constexpr float highest = 600;            // there the title still has room
    Debounce();
    SceneObject& frame = *View()->_frame;
    const float y = std::min(frame.LocalPosition().y + way, highest);
    View()->Engine().tweens->MoveLocalY(frame, y, time)->SetEase(Ease::OutBack);
}

/// Lets the pictures of what is lost shrink away, and then closes the popup.
void AreYouSurePopupController::GiveUp() {
    constexpr float time = 0.25f;
    Debounce();  // until it closes, since it is decided
    PlaySound("sfx_lose");
    Closed = _giveUpAction;
    Tweens& tweens = *View()->Engine().tweens;
    tweens.Scale(View()->_loseItemsGO->Object(), 0, time)
        ->SetEase(Ease::InBack)
        ->OnComplete(WhileAlive([this] { View()->Close(); }));
}

}  // namespace vantrel
