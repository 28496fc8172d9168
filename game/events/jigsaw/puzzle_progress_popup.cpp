#include "game/events/jigsaw/puzzle_progress_popup.h"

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
}

}  // namespace vantrel
