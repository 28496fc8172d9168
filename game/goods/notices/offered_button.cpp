#include "game/goods/notices/offered_button.h"

#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "engine/ui/image.h"

namespace vantrel {

void SetOffered(ExtendedButton& button, bool isOffered) {
    button.SetInteractable(isOffered);
    const char* face = isOffered ? "btn_go" : "btn_off";
    button.Object().Get<Image>()->SetSprite(button.Engine().assets->FindSprite(face));
}

}  // namespace vantrel
