#include "game/pastimes/cookie/fortune_cookie_rounds.h"

#include <cmath>

#include "engine/animation/tweens.h"
#include "engine/render/draw_groups.h"
#include "engine/scene/scene.h"
#include "engine/text/label.h"

namespace vantrel {

namespace {

constexpr float RoundStep = 132;

}  // namespace

void FortuneCookieRounds::Show(const std::vector<FortuneCookieRound>& rounds) {
    for (const auto& number : _numbers) number->Destroy();
    _numbers.clear();
    for (size_t i = 0; i < rounds.size(); ++i) {
        SceneObject& number = (rounds[i].isGoldenRound ? _golden : _normal)->Copy(_strip.Get());
        number.Rect()->SetAnchoredPosition({RoundStep * static_cast<float>(i), 0});
        number.Find("number")->Get<Label>()->SetText(std::to_string(i + 1));
        number.SetActive(true);
        _numbers.push_back(number);
    }
    _normal->SetActive(false);
    _golden->SetActive(false);
    MoveTo(1, 0);
}

void FortuneCookieRounds::MoveTo(int round, float seconds) {
    constexpr float passedAlpha = 0.45f;
    constexpr int seenBeside = 3;
    Tweens& tweens = *Engine().tweens;
    tweens.MoveAnchored(*_strip, {-RoundStep * static_cast<float>(round - 1), 0}, seconds);
    for (int i = 1; i <= static_cast<int>(_numbers.size()); ++i) {
        SceneObject& number = *_numbers[static_cast<size_t>(i) - 1];
        const float alpha = std::abs(i - round) > seenBeside ? 0 : i < round ? passedAlpha : 1;
        tweens.Scale(number, i == round ? _scaleUpMultiplier : Vec2{1, 1}, seconds)->SetEase(Ease::OutBack);
        tweens.Fade(*number.Get<CanvasGroup>(), alpha, seconds);
    }
}

}  // namespace vantrel
