#pragma once

#include "engine/animation/clip_player.h"
#include "framework/controllers/base_view_controller.h"
#include "game/goods/occasions/summary_widget.h"
#include "game/level/outcome/summary_records.h"

namespace vantrel {

/// How many slots of the gift track were stamped before the level that was just won. None when the track is
/// not to be shown.
std::optional<int> StampedBefore(int wonLevel, int nextGiftLevel, int slots,
                                 const EndGameSummaryNextSurpriseData& settings);

/// A row of slots that ends in a gift: each level on the way to it stamps one.
class EGSSurpriseProgressView : public BaseView {
public:
    std::vector<Ref<SceneObject>> _items;  ///< the stamps
    Ref<ClipPlayer> _giftIcon;             ///< wobbles when it is near, and rests when it comes next
    float _stampAnimSpeed = 0.25f;         ///< in seconds, until a stamp has come down
    float _stampStartSize = 2.4f;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(EGSSurpriseProgressView, (BaseView),
                         (_items, _giftIcon, _stampAnimSpeed, _stampStartSize), (), ())
};

class EGSSurpriseProgressController : public SummaryWidgetController<EGSSurpriseProgressView> {
public:
    bool Prepare() override;
    void PlayAnimation(Done onComplete) override;
    void PlayAnimationInstantly() override;

private:
    SceneObject* _stamp = nullptr;  ///< that of the level just won
};

}  // namespace vantrel
