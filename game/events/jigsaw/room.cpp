#include "game/events/wing.h"

#include "framework/client/parts.h"
#include "game/events/base/event_lobby_button.h"
#include "game/events/jigsaw/puzzle_event_feature.h"
#include "game/events/jigsaw/puzzle_piece_view.h"
#include "game/events/jigsaw/puzzle_popup.h"
#include "game/events/jigsaw/puzzle_progress_popup.h"
#include "game/events/jigsaw/puzzle_view.h"

namespace vantrel {

/// The way to the puzzles.
class PuzzleLobbyButtonView : public EventLobbyButtonView {
public:
    BaseController* CreateController(BaseController& parent) override {
        return &parent.CreateOver<LobbyButtonOf<PuzzleEventFeature>>(*this);
    }

    BOOST_DESCRIBE_CLASS(PuzzleLobbyButtonView, (EventLobbyButtonView), (), (), ())
};

void OpenJigsaw(Parts& parts) {
    parts.AddFeature<PuzzleEventFeature>(31);
    parts.AddComponents<PuzzleAssetView, PuzzleLobbyButtonView, PuzzlePieceView, PuzzlePopupView,
                        PuzzleProgressPopupView, PuzzleView>();
}

}  // namespace vantrel
