#pragma once

#include "engine/render/draw_groups.h"
#include "framework/ui/base_view.h"

namespace vantrel {

/// A bubble that points at the power-ups when a player is about to get stuck.
class PowerUpHintTooltipView : public BaseView {
public:
    /// Shows the hint for a while. Once it has gone, it comes again only after a moment in which nobody was
    /// stuck.
    void Show(bool isRequired);
    void HideImmediately();

private:
    void Fade(float alpha);

    Ref<CanvasGroup> _canvasGroup;
    bool _isActive = false;

    BOOST_DESCRIBE_CLASS(PowerUpHintTooltipView, (BaseView), (), (), (_canvasGroup))
};

}  // namespace vantrel
