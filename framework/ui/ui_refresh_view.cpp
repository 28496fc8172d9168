#include "framework/ui/ui_refresh_view.h"

#include "engine/base/log.h"

namespace vantrel {

void UIRefreshView::OnCreate() {
    _scrollRect = Object().Get<ScrollArea>();
    if (!_scrollRect) LogError("a UIRefreshView needs a ScrollArea on its object", Object().Name());
    _loadingRect->SetActive(false);
}

void UIRefreshView::OnLateUpdate() {
    if (_isRefreshing || !_scrollRect) return;
    const float pull = _scrollRect->PulledBeyond().y * (_isAtBottom ? -1 : 1);
    const bool isFarEnough = pull > _pullDistanceRequiredRefresh;
    if (_scrollRect->Dragging()) {
        // Once shown, the sign stays until the finger leaves, even if the list slips back.
        _isPulled = isFarEnough;
        if (isFarEnough) _loadingRect->SetActive(true);
        return;
    }
    if (!std::exchange(_isPulled, false)) return _loadingRect->SetActive(false);
    _isRefreshing = true;
    const float room = _loadingRect->Rect()->Size().y;
    _scrollRect->SetRoomBeyond(_isAtBottom ? room : 0, _isAtBottom ? 0 : room);
    OnRefresh.Raise();
}

void UIRefreshView::EndRefreshing() {
    _isRefreshing = _isPulled = false;
    _loadingRect->SetActive(false);
    if (_scrollRect) _scrollRect->SetRoomBeyond(0, 0);
}

}  // namespace vantrel
