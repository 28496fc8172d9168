#pragma once

#include <functional>
#include <string>

#include "engine/animation/clip_player.h"
#include "engine/text/label.h"
#include "engine/ui/image.h"
#include "framework/ui/base_view.h"

namespace vantrel {

/// How full a bar looks. The last stretch stays empty until the target is reached, since what waits there
/// covers the end of the bar.
float GetBarFillAmount(int progress, int target, float maxBarFillAmount);

/// A bar in the summary of a won level. It grows by what the level has brought; what waits at its end wobbles
/// when it is near, and glows when it is reached.
class EGSProgressView : public BaseView {
public:
    /// Fills the bar. What waits at its end wobbles from `nearCompletionPercentage` on: 0.8 is four fifths of
    /// the target, and 0 stands for never.
    void Initialize(int progress, int target, int update, float nearCompletionPercentage);
    void PlayProgressAnimation(std::function<void()> onComplete);
    void PlayProgressInstantly();

protected:
    virtual std::string TextOf(int progress, int target) const;

private:
    void UpdateProgressText(int progress);
    void UpdateFillAmount(float amount);
    void Complete();
    void FlashText();

    Ref<Image> _progressBar;
    Ref<Label> _progressText;
    Ref<Label> _flashText;      ///< the same, in light, over it
    Ref<ClipPlayer> _barShine;  ///< runs over the bar while it fills
    Ref<SceneObject> _barGlow;  ///< with sparks, at the edge of what is filled
    Ref<ClipPlayer> _goal;
    Ref<SceneObject> _goalGlow, _checkMark;
    float _barFillDelay = 0.15f, _animationDuration = 0.35f;  ///< until it begins to fill, and until it has
    float _maxBarFillAmount = 0.865f;                         ///< of a bar that lacks almost nothing
    int _progress = 0, _target = 0, _end = 0;
    float _nearCompletionPercentage = 0;

    BOOST_DESCRIBE_CLASS(EGSProgressView, (BaseView), (), (),
                         (_progressBar, _progressText, _flashText, _barShine, _barGlow, _goal, _goalGlow,
                          _checkMark, _barFillDelay, _animationDuration, _maxBarFillAmount))
};

}  // namespace vantrel
