#pragma once

#include <functional>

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

    BOOST_DESCRIBE_CLASS(CountdownView, (Component), (), (),
                         (_canvasGroup, _defaultCountDown, _coinRushCountDown))
};

}  // namespace vantrel
