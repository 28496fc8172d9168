#pragma once

#include <functional>
#include <vector>

#include "engine/animation/ease.h"
#include "engine/render/draw_groups.h"
#include "engine/scene/links.h"
#include "framework/ui/localized_text.h"

namespace vantrel {

/// Shows in the first level how three alike are taken: a light travels over a dark board, a hand taps, and a
/// friend says what happens.
class GameplayFTUEView : public Component {
public:
    /// Calls back for each tile when the hand taps it, and when the player may go on.
    void PlayFTUEAnimation(std::vector<Ref<SceneObject>> tiles, std::function<void(size_t)> onTap,
                           std::function<void()> onEnd);
    /// Ends it without telling anybody.
    void Stop();

    void OnEnable() override { SetLight(true); }
    void OnDisable() override { SetLight(false); }
    /// Keeps the light on its tile, which moves when the window gets another shape.
    void OnLayout() override;

    static constexpr FieldNote fieldNotes[] = {{"_lit", MayBeUnset}, {"_helpers", MayBeUnset}};

private:
    void PlayFinalAnimation();
    void FadeHelpers(float alpha, float delay);
    void SetLight(bool isLit) {
        if (_lit) _lit->SetEnabled(isLit);
    }

    Ref<CanvasGroup> _canvasGroup;
    Ref<CanvasGroup> _helpers;  ///< the power-ups make room for the friend
    Ref<SortingGroup> _lit;     ///< stays in front of the dark: the rack, and what flies there
    Ref<SceneObject> _hand, _hole, _character;
    Ref<ExtendedText> _text;
    // In seconds:
    float _moveTime = 0.5f, _tapDelay = 0.3f, _fadeTime = 0.3f;
    float _handHoleDelay = 0.5f;  ///< the hand follows the light
    float _finishDelay = 2.2f;    ///< the friend stays a little longer than the dark
    Ease _easing = Ease::InOutSine;
    Ref<SceneObject> _shown;  ///< the tile that lies in the light, none while that travels

    BOOST_DESCRIBE_CLASS(GameplayFTUEView, (Component), (), (),
                         (_canvasGroup, _helpers, _lit, _hand, _hole, _character, _text, _moveTime, _tapDelay,
                          _fadeTime, _handHoleDelay, _finishDelay, _easing))
};

}  // namespace vantrel
