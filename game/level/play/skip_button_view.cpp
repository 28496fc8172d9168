#include "game/level/play/skip_button_view.h"

#include "engine/scene/scene.h"
#include "engine/storage/preferences.h"
#include "game/level/play/gameplay_feature.h"

namespace vantrel {

BaseController* SkipButtonView::CreateController(BaseController& parent) {
    return &parent.CreateOver<SkipButtonController>(*this);
}

void SkipButtonController::OnViewLoaded() {
    auto* gameplay = GetFeature<GameplayFeature>();
    View()->Object().SetActive(gameplay->IsForTesters() &&
                               View()->Engine().preferences->GetInt("display_skip_button", 1) == 1);
    Listen(View()->_skipButton, [gameplay] { gameplay->TrySkipSubLevel(); });
}

}  // namespace vantrel
