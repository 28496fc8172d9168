#include "game/level/outcome/loss_row_view.h"

#include <algorithm>

#include "engine/animation/tweens.h"
#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"

namespace vantrel {

void LossRowView::Show(const std::vector<LossWarning>& losses, bool isJumping) {
    _loss->Object().SetActive(false);
    _plus->SetActive(false);
    const auto& shown = Object().Children();
    for (size_t i = shown.size(); i-- > 0;) {  // from the end, since each that goes leaves the list at once
        if (shown[i]->IsActiveSelf()) shown[i]->Destroy();
    }
    Object().SetActive(!losses.front().sprite.empty());
    // What stands below comes closer when there are no numbers.
    const bool isCounted =
        std::ranges::any_of(losses, [](const LossWarning& loss) { return loss.count > 1; });
    RectTransform& row = *Object().Rect();
    row.SetSize({row.Size().x, (isCounted ? _loss->Object() : _loss->_icon->Object()).Rect()->Size().y});
    for (const LossWarning& loss : losses) {
        if (loss.sprite.empty()) continue;
        if (&loss != &losses.front()) _plus->Copy(&Object()).SetActive(true);
        SceneObject& object = _loss->Object().Copy(&Object());
        const LossView& thing = *object.Get<LossView>();
        thing._icon->SetSprite(Engine().assets->FindSprite(loss.sprite));
        thing._count->SetText(loss.count > 1 ? std::to_string(loss.count) : "");
        object.SetActive(true);
        if (isJumping) Engine().tweens->PunchScale(object, {0.2f, 0.2f}, 0.3f, 2);
    }
}

}  // namespace vantrel
