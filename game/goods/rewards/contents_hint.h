#pragma once

#include "framework/overlays/tooltip_service.h"
#include "framework/ui/extended_button.h"
#include "game/goods/rewards/package_view_v2.h"

namespace vantrel {

/// A bubble with a reward in it.
class ChestTooltipView : public TooltipView {
public:
    Ref<PackageViewV2> _packageView;

    BOOST_DESCRIBE_CLASS(ChestTooltipView, (TooltipView), (_packageView), (), ())
};

/// Makes a chest, or whatever else hides a reward, tell what is in it when it is touched.
class ContentsHint : public ExtendedButton {
public:
    /// The bubble comes at that side of the chest.
    static ContentsHint& Give(SceneObject& chest, Items contents, TooltipAnchor side = TooltipAnchor::Top);
    /// Tells it without being touched.
    void ShowTooltip(float seconds, TooltipAnchor anchor);
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;

private:
    Items _contents;
    TooltipAnchor _side = TooltipAnchor::Top;
    Ref<TooltipController> _bubble;
    bool _isClosing = false;  ///< this touch takes the bubble away, as any other does

    BOOST_DESCRIBE_CLASS(ContentsHint, (ExtendedButton), (), (), ())
};

}  // namespace vantrel
