#include "game/people/ranks/contest_reward_popup.h"

#include "engine/animation/clip_player.h"
#include "engine/scene/scene_object.h"

namespace vantrel {

void TrySetBigChestIcon(const PackageViewV2& prizes) {
    constexpr float bigScale = 1.6f;
    if (!prizes.Shows(ItemType::Chest)) return;
    SceneObject& chest = *prizes.PlaceOf(ItemType::Chest).Find("icon");
    chest.SetLocalScale(bigScale);
    chest.Add<ClipPlayer>().Play("Wobble");
}

void TryStopTwiggleAnimation(const PackageViewV2& prizes) {
    if (prizes.Shows(ItemType::Chest))
        prizes.PlaceOf(ItemType::Chest).GetBelow<ClipPlayer>()->Pose("Wobble", 0);
}

}  // namespace vantrel
