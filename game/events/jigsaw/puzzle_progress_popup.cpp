#include "game/events/jigsaw/puzzle_progress_popup.h"

#include <algorithm>

#include "engine/ui/layout_group.h"
#include "game/events/jigsaw/puzzle_event_feature.h"

namespace vantrel {

void PuzzleProgressPopupController::OnViewLoaded() {
    const auto& event = *GetFeature<PuzzleEventFeature>();
    SceneObject& form = View()->_puzzleTemplate->Object();
    form.SetActive(false);
    for (int i = 0; i < event.PuzzlesCount(); ++i) {
        SceneObject& object = form.Copy(form.Parent());
        object.SetActive(true);
        auto& row = *object.Get<PuzzleAssetView>();
        row._titleTxt->SetText(std::to_string(i + 1));
        event.LoadPuzzle(i, *row._puzzleView);
        row._rewardView->Show(FromGameContentItems(event.SettingsOf(i).reward));
        row._lockGo->SetActive(i > event.CurrentPuzzle());
        row._checkmark->SetActive(i < event.CurrentPuzzle());
    }
    // The list is scrolled as far as the player has come, so the puzzle that they are at is always in sight.
    form.Parent()->Get<LayoutGroup>()->Rebuild();
    const auto last = static_cast<float>(std::max(event.PuzzlesCount() - 1, 1));
    const float way = std::min(static_cast<float>(event.CurrentPuzzle()) / last, 1.0f);
    View()->_scrollRect->SetNormalizedPosition({0, 1 - way});
}

}  // namespace vantrel
