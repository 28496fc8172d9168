#pragma once

#include <functional>

#include "engine/animation/ease.h"
#include "engine/render/draw_groups.h"
#include "engine/scene/links.h"

namespace vantrel {

/// Counts "three, two, one, go" before the clock of a level begins to run.
class CountdownView : public Component {
public:
    void PlayCountdownAnimation(bool isCoinRush, std::function<void()> onComplete);
    /// Ends it without telling anybody.
    void Stop();

private:
    void ShowImage(SceneObject& image);

    Ref<CanvasGroup> _canvasGroup;
    Ref<SceneObject> _defaultCountDown, _coinRushCountDown;  ///< each holds its four pictures
    float _intervalText = 1;                                 ///< before the first picture, in seconds
    float _intervalNumber = 1;                               ///< for each of them
    float _fadeTime = 0.25f;
    Ease _easing = Ease::Linear;
    Vec2 _targetScale{0.5f, 0.5f};

    BOOST_DESCRIBE_CLASS(CountdownView, (Component), (), (),
                         (_canvasGroup, _defaultCountDown, _coinRushCountDown, _intervalText, _intervalNumber,
                          _fadeTime, _easing, _targetScale))
};

}  // namespace vantrel
