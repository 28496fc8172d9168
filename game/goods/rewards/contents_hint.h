#pragma once

#include "framework/overlays/tooltip_service.h"
#include "framework/ui/extended_button.h"
#include "game/goods/rewards/reward_cards_view.h"

namespace vantrel {

/// A bubble with a reward in it.
class ContentsTooltipView : public TooltipView {
public:
    Ref<RewardCardsView> _packageView;

    BOOST_DESCRIBE_CLASS(ContentsTooltipView, (TooltipView), (_packageView), (), ())
};

/// Makes a chest, or whatever else hides a reward, tell what is in it when it is touched.
class ContentsHint : public ExtendedButton {
public:
    static ContentsHint& Give(SceneObject& chest, Items contents);
    /// Without being touched.
    void Tell(float seconds, TooltipAnchor anchor = TooltipAnchor::Top) const;
    void OnPointerClick(const PointerEvent& event) override;

private:
    Items _contents;

    BOOST_DESCRIBE_CLASS(ContentsHint, (ExtendedButton), (), (), ())
};

}  // namespace vantrel
