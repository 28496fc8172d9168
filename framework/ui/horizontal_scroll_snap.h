#pragma once

#include "engine/ui/scroll_area.h"

namespace vantrel {

/// Pages side by side, of which one rests on the screen. A finger drags them, and the nearest one settles; a
/// quick swipe is enough for the next one. A wide screen shows the neighbours too while they move: those with
/// a `CanvasGroup` come and go softly.
class HorizontalScrollSnap : public ScrollArea {
public:
    /// Raised when a finger takes hold of the pages, or a move begins.
    Event<> OnSelectionChangeStart;
    Event<int> OnSelectionPageChanged;
    /// Raised with the page that shows as the current one: while somebody moves the pages, the nearest.
    Event<int> OnFakeSelectionPageChanged;
    /// Raised with the page that has come to rest.
    Event<int> OnSelectionChangeEnd;

    /// Puts the pages side by side in the order of the content's children; for whoever has added some.
    void ArrangePages();
    int PagesCount() const;
    int CurrentPage() const { return _currentPage; }
    /// How far two pages are apart in the normalized position.
    float PageSize() const { return 1 / static_cast<float>(std::max(PagesCount() - 1, 1)); }

    void ChangePage(int page);
    /// Lets somebody else move the pages, until `ScrollToClosest`.
    void Hold();
    void ScrollToClosest();

    void OnCreate() override;
    void OnDisable() override;
    void OnLateUpdate() override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;

private:
    int NearestPage() const;
    void BeginMove();
    void SetCurrentPage(int page);
    void Ease();
    void FadeNeighbours();

    int _startingScreen = 0;
    int _currentPage = 0, _currentFakePage = 0;
    bool _isMoving = false;  ///< until the pages have come to rest
    bool _isHeld = false;

    BOOST_DESCRIBE_CLASS(HorizontalScrollSnap, (ScrollArea), (), (), (_startingScreen))
};

}  // namespace vantrel
