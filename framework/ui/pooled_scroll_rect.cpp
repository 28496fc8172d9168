#include "framework/ui/pooled_scroll_rect.h"

#include <algorithm>
#include <cmath>

namespace vantrel {

namespace {

/// What runs down is counted from the top, what runs sideways from the left.
float Along(bool isVertical, Vec2 value) { return isVertical ? value.y : value.x; }

}  // namespace

void PooledScrollRect::OnCreate() {
    _scroll = Object().Get<ScrollArea>();
    _template->SetActive(false);
    const RectTransform &first = *_template->Rect(), &content = *_scroll->Content()->Rect();
    const Vec2 place = _template->LocalPosition().XY();
    _padding = _scroll->IsVertical() ? content.LocalBox().max.y - (place.y + first.LocalBox().max.y)
                                     : place.x + first.LocalBox().min.x - content.LocalBox().min.x;
    _scrolling = _scroll->OnValueChanged.Add([this](Vec2) { UpdateContent(); });
}

float PooledScrollRect::Pitch() const {
    return Along(_scroll->IsVertical(), _template->Rect()->Size() + _spacing);
}

void PooledScrollRect::Refresh(int count) {
    _count = count;
    const bool isVertical = _scroll->IsVertical();
    RectTransform& content = *_scroll->Content()->Rect();
    const int lines = (count + _columns - 1) / _columns;
    const float length = std::max(Pitch() * static_cast<float>(lines) - Along(isVertical, _spacing), 0.0f);
    Vec2 size = content.Size();
    (isVertical ? size.y : size.x) = length + 2 * _padding;
    content.SetSize(size);
    for (Element& element : _elements) element.index = -1;  // each item may be another one now
    UpdateContent();
}

void PooledScrollRect::UpdateContent() {
    if (!_scroll || !_fill) return;
    const bool isVertical = _scroll->IsVertical();
    const SceneObject &content = *_scroll->Content(), &viewport = _scroll->Viewport();
    const Box box = content.Rect()->LocalBox(), window = viewport.Rect()->LocalBox();
    const Vec2 place = content.LocalPosition().XY();
    const float hidden =
        isVertical ? place.y + box.max.y - window.max.y : window.min.x - (place.x + box.min.x);
    const float pitch = Pitch(), room = Along(isVertical, window.Size());
    const int lines = (_count + _columns - 1) / _columns;
    const int shown = std::min(static_cast<int>(std::ceil(room / pitch)) + 1, lines);
    const int above = std::clamp(static_cast<int>(std::floor((hidden - _padding) / pitch)), 0, lines - shown);
    const size_t wanted = static_cast<size_t>(std::min(shown * _columns, _count));
    if (_elements.size() != wanted) {
        for (size_t i = wanted; i < _elements.size(); ++i) _elements[i].object->Destroy();
        _elements.resize(wanted);
        for (Element& element : _elements) element.index = -1;
    }
    const int first = above * _columns;
    for (int i = first; i < first + static_cast<int>(wanted); ++i) {
        Element& element = _elements[static_cast<size_t>(i) % wanted];
        if (i >= _count) {  // the last line may have gaps
            element.index = -1;
            if (element.object) element.object->SetActive(false);
            continue;
        }
        if (std::exchange(element.index, i) == i) continue;
        if (!element.object) element.object = _template->Copy(_scroll->Content());
        element.object->SetActive(true);
        Place(*element.object, i);
        _fill(*element.object, i);
    }
}

void PooledScrollRect::Place(SceneObject& element, int index) const {
    const bool isVertical = _scroll->IsVertical();
    const RectTransform& form = *_template->Rect();
    RectTransform& rect = *element.Rect();
    const float line = static_cast<float>(index / _columns), column = static_cast<float>(index % _columns);
    Vec2 min = form.AnchorMin(), max = form.AnchorMax(), position = form.AnchoredPosition();
    const Vec2 step = form.Size() + _spacing;
    const auto share = [&](float& low, float& high, float& at, float width, float number) {
        const float columns = static_cast<float>(_columns);
        if (low == high) {
            at += width * column;
        } else {
            low = (low + number) / columns, high = (high + number) / columns;
        }
    };
    if (isVertical) {
        position.y -= step.y * line;
        share(min.x, max.x, position.x, step.x, column);
    } else {
        position.x += step.x * line;
        share(min.y, max.y, position.y, -step.y, static_cast<float>(_columns - 1) - column);
    }
    rect.SetAnchors(min, max);
    rect.SetSizeDelta(form.SizeDelta());
    rect.SetAnchoredPosition(position);
}

void PooledScrollRect::ResetPosition() {
    _scroll->SetNormalizedPosition({0, 1});
    UpdateContent();
}

float PooledScrollRect::GetScrollRectNormalizedPosition() const {
    const Vec2 position = _scroll->NormalizedPosition();
    return std::clamp(_scroll->IsVertical() ? 1 - position.y : position.x, 0.0f, 1.0f);
}

std::vector<SceneObject*> PooledScrollRect::ActiveElements() const {
    std::vector<const Element*> shown;
    for (const Element& element : _elements) {
        if (element.index >= 0) shown.push_back(&element);
    }
    std::sort(shown.begin(), shown.end(), [](auto* a, auto* b) { return a->index < b->index; });
    std::vector<SceneObject*> objects;
    for (const Element* element : shown) objects.push_back(element->object.Get());
    return objects;
}

}  // namespace vantrel
