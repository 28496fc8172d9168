#include "game/goods/rewards/offered_button.h"

#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "engine/ui/image.h"

namespace vantrel {

void SetOffered(ExtendedButton& button, bool isOffered, const char* face) {
    button.SetInteractable(isOffered);
    button.Object().Get<Image>()->SetSprite(button.Engine().assets->FindSprite(isOffered ? face : "btn_off"));
}

}  // namespace vantrel
