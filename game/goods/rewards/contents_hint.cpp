#include "game/goods/rewards/contents_hint.h"

#include "engine/scene/scene_object.h"
#include "framework/core/running_services.h"

namespace vantrel {

void ContentsHint::Give(SceneObject& chest, Items contents) {
    auto* hint = chest.Get<ContentsHint>();
    if (!hint) hint = &chest.Add<ContentsHint>();
    hint->_contents = std::move(contents);
}

void ContentsHint::OnPointerClick(const PointerEvent& event) {
    constexpr float timeToRead = 3;
    ExtendedButton::OnPointerClick(event);
    RunningServices::Find<TooltipService>()->ShowTooltip(
        {.ItemToAttach = Object(),
         .CloseFlag = TooltipCloseFlag::ClickOrDelay,
         .CloseDelay = timeToRead,
         .AssetName = "ContentsTooltip",
         .Fill = [contents = _contents](TooltipView& view) {
             static_cast<ContentsTooltipView&>(view)._packageView->Show(contents);
         }});
}

}  // namespace vantrel
