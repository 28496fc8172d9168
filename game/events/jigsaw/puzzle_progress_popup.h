#pragma once

#include "engine/ui/scroll_area.h"
#include "framework/popups/popup_controller.h"
#include "game/events/jigsaw/puzzle_view.h"
#include "game/goods/rewards/package_view_v2.h"

namespace vantrel {

/// One puzzle in the list of all.
class PuzzleAssetView : public BaseView {
public:
    Ref<Label> _titleTxt;
    Ref<PuzzleView> _puzzleView;
    Ref<PackageViewV2> _rewardView;
    Ref<SceneObject> _lockGo, _checkmark;

    BOOST_DESCRIBE_CLASS(PuzzleAssetView, (BaseView),
                         (_titleTxt, _puzzleView, _rewardView, _lockGo, _checkmark), (), ())
};

class PuzzleProgressPopupView : public BasePopupView {
public:
    Ref<PuzzleAssetView> _puzzleTemplate;
    Ref<ScrollArea> _scrollRect;

    BOOST_DESCRIBE_CLASS(PuzzleProgressPopupView, (BasePopupView), (_puzzleTemplate, _scrollRect), (), ())
};

/// Lists all puzzles of the cycle with the pieces that are found, and what each brings.
class PuzzleProgressPopupController : public BasePopupController<PuzzleProgressPopupView> {
public:
    PuzzleProgressPopupController() { DefaultAssetName = "PuzzleProgressPopup"; }

protected:
    void OnViewLoaded() override;
};

}  // namespace vantrel
