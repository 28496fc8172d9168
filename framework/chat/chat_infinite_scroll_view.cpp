#include "framework/chat/chat_infinite_scroll_view.h"

#include <algorithm>

#include "engine/scene/scene_object.h"

namespace vantrel {

void ChatInfiniteScrollView::OnCreate() {
    _scrolling = _scroll->OnValueChanged.Add([this](Vec2) { UpdateVertical(); });
}

void ChatInfiniteScrollView::CalcSizesPositions(int count) {
    _count = count;
    _heights.clear();
    _positions.clear();
    int height = TopPadding;
    for (int item = 0; item < count; ++item) {
        if (item > 0) height += ItemSpacing;
        _heights.push_back(OnHeight ? OnHeight(item) : 0);
        _positions.push_back(static_cast<float>(-height));
        height += _heights.back();
    }
    ContentRect().SetSizeDelta({ContentRect().SizeDelta().x, static_cast<float>(height + BottomPadding)});
}

void ChatInfiniteScrollView::InitData(int count) {
    CalcSizesPositions(count);
    _scroll->SetNormalizedPosition({0, 0});
    _previousPosition = -1;
    for (size_t view = 0; view < _views.size(); ++view)
        _views[view]->Object().SetActive(static_cast<int>(view) < count);
    UpdateVertical();
}

void ChatInfiniteScrollView::UpdateVertical() {
    const int pool = static_cast<int>(_views.size());
    const float scrolled =
        Content().LocalPosition().y + ContentRect().LocalBox().max.y - ScrollRect().LocalBox().max.y;
    int first = 0;  // that is not yet above the window
    while (first < _count && scrolled > static_cast<float>(_heights[static_cast<size_t>(first)]) -
                                            _positions[static_cast<size_t>(first)])
        ++first;
    first = std::clamp(first, 0, std::max(_count - pool, 0));
    if (first == _previousPosition) return;
    for (int item = first; item < std::min(first + pool, _count); ++item) {
        const bool isShown =
            _previousPosition >= 0 && item >= _previousPosition && item < _previousPosition + pool;
        if (!isShown) ShowItem(item);
    }
    _previousPosition = first;
}

void ChatInfiniteScrollView::ShowItem(int item) {
    const size_t index = static_cast<size_t>(item), view = index % _views.size();
    SceneObject& object = _views[view]->Object();
    object.SetName(std::to_string(item));
    if (OnFill) OnFill(item, static_cast<int>(view));
    RectTransform& rect = *object.Rect();
    rect.SetAnchoredPosition({rect.AnchoredPosition().x, _positions[index]});
    rect.SetSizeDelta({rect.SizeDelta().x, static_cast<float>(_heights[index])});
}

}  // namespace vantrel
