/*
 * Lists the jigsaw event's view classes for the caller and ties its lobby button to the event
 * feature.
 */
#include "game/events/jigsaw/components.h"

#include "game/events/jigsaw/puzzle_event_feature.h"
#include "game/events/jigsaw/puzzle_popup.h"
#include "game/events/jigsaw/puzzle_progress_popup.h"

namespace vantrel {

// The controller is created through the parent and laid over this view; the result is the address
// of a reference, so it is not null.
BaseController* PuzzleLobbyButtonView::CreateController(BaseController& parent) {
    return &parent.CreateOver<LobbyButtonOf<PuzzleEventFeature>>(*this);
}

void AddJigsawComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(), {&ClassOf<PuzzleAssetView>(), &ClassOf<PuzzleLobbyButtonView>(),
                                   &ClassOf<PuzzlePieceView>(), &ClassOf<PuzzlePopupView>(),
                                   &ClassOf<PuzzleProgressPopupView>(), &ClassOf<PuzzleView>()});
}

}  // namespace vantrel
