#pragma once

#include "engine/render/draw_groups.h"
#include "framework/ui/base_view.h"

namespace vantrel {

/// A bubble that points at the power-ups when a player is about to get stuck.
class PowerUpHintTooltipView : public BaseView {
public:
    /// Shows the hint for a while. It comes again with the next tile that does not help.
    void Show(bool isRequired);
    void HideImmediately();

private:
    void Fade(float alpha);

    Ref<CanvasGroup> _canvasGroup;
    float _fadeTime = 0.5f, _hideDelay = 2.5f;  ///< in seconds: to come and to go, and between the two
    bool _isActive = false;

    BOOST_DESCRIBE_CLASS(PowerUpHintTooltipView, (BaseView), (), (), (_canvasGroup, _fadeTime, _hideDelay))
};

}  // namespace vantrel
