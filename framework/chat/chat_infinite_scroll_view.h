#pragma once

#include <functional>
#include <vector>

#include "engine/ui/scroll_area.h"
#include "framework/chat/base_chat_message_view.h"

namespace vantrel {

/// A long list of messages of different heights, of which only a few have a view: what leaves at one end
/// comes back at the other with another message. Item n is always shown by view n modulo their number.
///
/// It begins at its end, as chats do. The views hang on the content's upper edge; what hangs below the last
/// one does not matter.
class ChatInfiniteScrollView : public BaseView {
public:
    /// Gives the height of an item, in canvas units.
    std::function<int(int item)> OnHeight;
    /// Called whenever a view gets an item.
    std::function<void(int item, int view)> OnFill;

    /// Sets the views: enough to fill the window, and one more.
    void SetViews(std::vector<Ref<BaseChatMessageView>> views) { _views = std::move(views); }
    const std::vector<Ref<BaseChatMessageView>>& Views() const { return _views; }

    /// Shows the last of so many items. All of them are measured and filled anew.
    void InitData(int count);
    void ApplyDataTo(int count) { InitData(count); }
    void ScrollToBottom() { InitData(_count); }
    /// Follows the list to wherever it is scrolled; it does so by itself.
    void UpdateVertical();

    SceneObject& Content() const { return *_scroll->Content(); }
    RectTransform& ScrollRect() const { return *_scroll->Viewport().Rect(); }
    RectTransform& ContentRect() const { return *Content().Rect(); }

    void OnCreate() override;

private:
    void CalcSizesPositions(int count);
    void ShowItem(int item);

    int TopPadding = 10, BottomPadding = 10, ItemSpacing = 2;
    Ref<ScrollArea> _scroll;

    std::vector<Ref<BaseChatMessageView>> _views;
    int _previousPosition = -1;  ///< the first item that had a view; -1 when none is right any more
    int _count = 0;
    std::vector<int> _heights;
    std::vector<float> _positions;  ///< of the upper edges, 0 or less, downwards
    Subscription _scrolling;

    BOOST_DESCRIBE_CLASS(ChatInfiniteScrollView, (BaseView), (), (),
                         (TopPadding, BottomPadding, ItemSpacing, _scroll))
};

}  // namespace vantrel
