#pragma once

#include <algorithm>
#include <functional>
#include <limits>
#include <vector>

#include "engine/ui/scroll_area.h"

namespace vantrel {

/// Lays out the elements of a long list, of which only those in sight exist: what leaves at one end comes
/// back at the other with another item.
///
/// It lies on the object of a `ScrollArea`. The template shows by its place in the content where the first
/// element belongs; the others follow below it, or to its right when the area runs sideways. `_columns` makes
/// a grid, whose elements share the width when the template is tied to both sides of the content. An endless
/// list begins anew behind its last item, and ends before its first; its area has to move freely.
class PooledScrollRect : public Component {
public:
    using Fill = std::function<void(SceneObject& element, int index)>;

    /// Raised by a click on the button that an element is, whatever else listens to it.
    Event<int> OnClick;

    /// Called whenever an element gets an item.
    void SetFill(Fill fill) { _fill = std::move(fill); }
    /// Shows this many items, after some have come, gone or changed. The list stays where it is. One that has
    /// not been seen yet fills its elements when it is.
    void Refresh(int count);
    /// Scrolls to the start.
    void ResetPosition();
    /// How far the list is scrolled: 0 at the start, 1 at the end.
    float GetScrollRectNormalizedPosition() const;
    /// The elements that exist, in the order of their items.
    std::vector<SceneObject*> ActiveElements() const;
    /// The element that shows an item. None while it is out of sight.
    SceneObject* ElementOf(int item) const;

    int TotalElementsCount() const { return _count; }
    bool IsInfinite() const { return _isInfinite; }
    /// Lets the list go round without an end, from the next `Refresh` on.
    void SetInfinite(bool isInfinite) { _isInfinite = isInfinite; }
    /// Lengths along the way that the list runs: from one line to the next, a line alone, the free room
    /// before the first, and the whole with that room at both ends.
    float Pitch() const;
    float ItemSize() const;
    float Padding() const { return _padding; }
    float ContentSize() const;
    /// How far the content's start lies before that of the window.
    float Scrolled() const;
    void SetScrolled(float way);

    void OnCreate() override;
    void OnRectChanged() override { UpdateContent(); }

private:
    struct Element {
        Ref<SceneObject> object;
        Subscription clicks;
        int index = Resting;  ///< counts on round after round in an endless list
    };
    static constexpr int Resting = std::numeric_limits<int>::min();

    void UpdateContent();
    void CreateElement(Element& element);
    void Place(SceneObject& element, int index) const;
    int ItemAt(int index) const { return ((index % _count) + _count) % _count; }

    Ref<SceneObject> Template;
    Vec2 _spacing;
    int _columns = 1;  ///< rows, when it runs sideways
    bool _isInfinite = false;

    Ref<ScrollArea> _scroll;
    Subscription _scrolling;
    Fill _fill;
    std::vector<Element> _elements;  ///< item i is shown by number i modulo their count
    int _count = 0;
    float _padding = 0;  ///< before the first element, and as much behind the last

    BOOST_DESCRIBE_CLASS(PooledScrollRect, (Component), (), (), (Template, _spacing, _columns, _isInfinite))
};

/// A pooled list together with its items.
template <class TData, class TElement>
class PooledScrollRectController {
public:
    using Fill = std::function<void(TElement& element, const TData& item, int index)>;

    PooledScrollRectController(PooledScrollRect& list, Fill fill) : _list(list) {
        list.SetFill([this, fill = std::move(fill)](SceneObject& element, int index) {
            fill(*element.Get<TElement>(), _data[static_cast<size_t>(index)], index);
        });
    }
    ~PooledScrollRectController() {
        if (_list) _list->SetFill({});
    }
    PooledScrollRectController(const PooledScrollRectController&) = delete;

    const std::vector<TData>& Data() const { return _data; }

    /// Shows these items from the start.
    void Initialize(std::vector<TData> data) {
        Update(std::move(data));
        _list->ResetPosition();
    }
    void Initialize() { _list->ResetPosition(); }
    /// Shows these items in place of the old ones, where the player is.
    void Update(std::vector<TData> data) {
        _data = std::move(data);
        Refresh();
    }
    void Add(TData item) { Insert(_data.size(), std::move(item)); }
    void Insert(size_t index, TData item) {
        _data.insert(_data.begin() + static_cast<std::ptrdiff_t>(index), std::move(item));
        Refresh();
    }
    void Remove(const TData& item) {
        const auto found = std::ranges::find(_data, item);
        if (found != _data.end()) RemoveAt(static_cast<size_t>(found - _data.begin()));
    }
    void RemoveAt(size_t index) {
        _data.erase(_data.begin() + static_cast<std::ptrdiff_t>(index));
        Refresh();
    }
    void Clear() { Update({}); }

private:
    void Refresh() { _list->Refresh(static_cast<int>(_data.size())); }

    Ref<PooledScrollRect> _list;
    std::vector<TData> _data;
};

}  // namespace vantrel
