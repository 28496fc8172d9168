#include "game/goods/rewards/offered_button.h"

#include "engine/animation/tweens.h"
#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "engine/ui/image.h"

namespace vantrel {

void SetOffered(ExtendedButton& button, bool isOffered, const char* face) {
    button.SetInteractable(isOffered);
    auto* picture = button.Object().Get<Image>();
    picture->SetSprite(button.Engine().assets->FindSprite(isOffered ? face : "btn_off"));
    // What lies on the button becomes grey too, or its colours would still invite to press it.
    for (Drawable* part : button.Object().GetAllBelow<Drawable>()) {
        if (part != picture) part->GetMaterial().SetFloat("_Grey", isOffered ? 0 : 1);
    }
}

void SetThere(ExtendedButton& button, bool isThere) {
    SceneObject& object = button.Object();
    const bool jumpsIn = isThere && !object.IsActiveSelf();
    object.SetActive(isThere);
    if (!jumpsIn) return;
    object.SetLocalScale(0);
    button.Engine().tweens->Scale(object, 1, 0.3f)->SetEase(Ease::OutBack);
}

}  // namespace vantrel
