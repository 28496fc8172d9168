#include "game/level/outcome/are_you_sure_popup.h"

#include <algorithm>

#include "engine/animation/tweens.h"
#include "engine/bundles/asset_source.h"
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
    View()->_loss->Object().SetActive(false);
    View()->_plus->SetActive(false);
    AskNext();
    Listen(View()->_giveUpButton, [this] {
        if (_asked == _questions.size()) return GiveUp();
        AskNext();
        IgnoreBusyFinger();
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
    const AreYouSurePopupView& view = *View();
    const Engine& engine = view.Engine();
    const auto& shown = view._loseItemsGO->Children();
    for (size_t i = shown.size(); i-- > 0;) {  // from the end, since each that goes leaves the list at once
        if (shown[i]->IsActiveSelf()) shown[i]->Destroy();
    }
    view._loseItemsGO->SetActive(!question.front().sprite.empty());
    // The text comes closer when no number stands below the pictures.
    const bool isCounted =
        std::ranges::any_of(question, [](const LossWarning& loss) { return loss.count > 1; });
    RectTransform& row = *view._loseItemsGO->Rect();
    row.SetSize(
        {row.Size().x, (isCounted ? view._loss->Object() : view._loss->_icon->Object()).Rect()->Size().y});
    for (const LossWarning& loss : question) {
        if (loss.sprite.empty()) continue;
        if (&loss != &question.front()) view._plus->Copy(view._loseItemsGO.Get()).SetActive(true);
        SceneObject& object = view._loss->Object().Copy(view._loseItemsGO.Get());
        const LossView& thing = *object.Get<LossView>();
        thing._icon->SetSprite(engine.assets->FindSprite(loss.sprite));
        thing._count->SetText(loss.count > 1 ? std::to_string(loss.count) : "");
        object.SetActive(true);
        if (_asked > 1) engine.tweens->PunchScale(object, {0.2f, 0.2f}, 0.3f, 2);
    }
    view._text->SetText(TextOf(question));
}

/// Lets the pictures of what is lost shrink away, and then closes the popup.
void AreYouSurePopupController::GiveUp() {
    constexpr float time = 0.25f;
    IgnoreBusyFinger();  // until it closes, since it is decided
    PlaySound("sfx_lose");
    Closed = _onConfirm;
    Tweens& tweens = *View()->Engine().tweens;
    tweens.Scale(*View()->_loseItemsGO, 0, time)->SetEase(Ease::InBack)->OnComplete(WhileAlive([this] {
        View()->Close();
    }));
}

}  // namespace vantrel
