/*
 * Shows the current level in brackets and lets the play button lead into it.
 */
#include "game/lobby/garden/clover_info_popup.h"

#include "game/level/play/gameplay_feature.h"

namespace vantrel {

void CloverInfoPopupController::OnViewLoaded() {
    auto* gameplay = GetFeature<GameplayFeature>();
    View()->_levelTxt->SetText("(" + std::to_string(gameplay->CurrentLevel()) + ")");
    Listen(View()->_playBtn, [this, gameplay] {
        // Set before Close, so the level starts once the popup has gone; closing it otherwise does
        // not start one.
        Closed = [gameplay] { gameplay->GoToGameplay(); };
        View()->Close();
    });
}

}  // namespace vantrel
