#include "game/goods/rewards/contents_hint.h"

#include "engine/scene/scene_object.h"
#include "framework/core/running_services.h"

namespace vantrel {

ContentsHint& ContentsHint::Give(SceneObject& chest, Items contents, TooltipAnchor side) {
    auto* hint = chest.Get<ContentsHint>();
    if (!hint) hint = &chest.Add<ContentsHint>();
    hint->_contents = std::move(contents);
    hint->_side = side;
    return *hint;
}

void ContentsHint::OnPointerDown(const PointerEvent& event) {
    ExtendedButton::OnPointerDown(event);
    _isClosing = static_cast<bool>(_bubble);
}

void ContentsHint::OnPointerClick(const PointerEvent& event) {
    constexpr float timeToRead = 3;
    ExtendedButton::OnPointerClick(event);
    if (!_isClosing) ShowTooltip(timeToRead, _side);
}

void ContentsHint::ShowTooltip(float seconds, TooltipAnchor anchor) {
    _bubble = RunningServices::Find<TooltipService>()->ShowTooltip(
        {.ItemToAttach = Object(),
         .Anchor = anchor,
         .CloseFlag = TooltipCloseFlag::ClickOrDelay,
         .CloseDelay = seconds,
         .AssetName = "ContentsTooltip",
         .Fill = [contents = _contents](TooltipView& view) {
             static_cast<ChestTooltipView&>(view)._packageView->Show(contents);
         }});
}

}  // namespace vantrel
