#include "game/level/difficulty/dynamic_difficulty_debug_view.h"

#include <cstdio>

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "game/level/difficulty/dynamic_difficulty_feature.h"
#include "game/level/play/gameplay_feature.h"

namespace vantrel {

namespace {

void Show(Label& label, float value) {
    char text[32];
    std::snprintf(text, sizeof text, "%.3g", static_cast<double>(value));
    label.SetText(text);
}
void Show(Label& label, int value) { label.SetText(std::to_string(value)); }

}  // namespace

BaseController* DynamicDifficultyDebugView::CreateController(BaseController& parent) {
    return &parent.CreateOver<DynamicDifficultyDebugController>(*this);
}

void DynamicDifficultyDebugView::Init(const DynamicDifficultyCalculatedValues& values) {
    Show(*_games5Value, values.VeryCloseRatio);
    Show(*_games10Value, values.CloseRatio);
    Show(*_games50Value, values.MidRatio);
    Show(*_games100Value, values.LongRatio);
    Show(*_expectedValue, values.ExpectedRatio);
    Show(*_currentValue, values.CurrentRatio);
    Show(*_deviationValue, values.Deviation);
    Show(*_skillValue, values.Skill);
    Show(*_effectValue, values.Effect);
    Show(*_modsWRValue, values.Modifiers.winRatioMultiplier);
    Show(*_modsSKValue, values.Modifiers.skill);
}

void DynamicDifficultyDebugView::SetBoardValues(const DynamicDifficultyCalculatedValues& values,
                                                size_t currentBoardIndex) {
    if (currentBoardIndex >= values.BeforePerBoard.size()) return;
    Show(*_uniqueBeforeValue, values.BeforePerBoard[currentBoardIndex]);
    Show(*_uniqueAfterValue, values.AfterPerBoard[currentBoardIndex]);
}

void DynamicDifficultyDebugView::ShowHide() {
    constexpr float seconds = 1;
    Tweens& tweens = *Engine().tweens;
    const RectTransform& panel = *_panel->Rect();
    const float away = panel.Size().y / 2 * (_isHidden ? -1 : 1);
    tweens.KillTarget(*_panel);
    tweens.MoveAnchored(*_panel, {panel.AnchoredPosition().x, away}, seconds)
        ->SetEase(Ease::OutCubic)
        ->OnComplete([this, hides = !_isHidden] { _isHidden = hides; });
    _arrowTxt->SetText(_isHidden ? "<" : ">");
}

void DynamicDifficultyDebugController::OnViewLoaded() {
    View()->Object().SetActive(false);
    auto* difficulty = GetFeature<DynamicDifficultyFeature>();
    if (!difficulty->ShowDebug()) return;
    Listen(View()->_arrowBtn, [this] { View()->ShowHide(); });
    Listen(difficulty->OnDynamicDifficultyApplied, [this, difficulty] {
        const auto& values = difficulty->Values();
        View()->Object().SetActive(values.WasApplied);
        View()->Init(values);
        View()->SetBoardValues(values, 0);
    });
    Listen(GetFeature<GameplayFeature>()->OnBoardChanged,
           [this, difficulty](size_t index) { View()->SetBoardValues(difficulty->Values(), index); });
}

}  // namespace vantrel
