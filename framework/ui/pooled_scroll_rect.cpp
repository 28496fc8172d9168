#include "framework/ui/pooled_scroll_rect.h"

#include <algorithm>
#include <cmath>

#include "engine/base/log.h"
#include "engine/ui/button.h"

namespace vantrel {

namespace {

/// The part of the value that lies along the scroll direction.
float Along(bool isVertical, Vec2 value) { return isVertical ? value.y : value.x; }

}  // namespace

void PooledScrollRect::OnCreate() {
    _scroll = Object().Get<ScrollArea>();
    if (!_scroll) return LogError("a PooledScrollRect needs a ScrollArea on its object", Object().Name());
    Template->SetActive(false);
    const RectTransform &first = *Template->Rect(), &content = *_scroll->Content()->Rect();
    const Vec2 place = Template->LocalPosition().XY();
    _padding = _scroll->IsVertical() ? content.LocalBox().max.y - (place.y + first.LocalBox().max.y)
                                     : place.x + first.LocalBox().min.x - content.LocalBox().min.x;
    _scrolling = _scroll->OnValueChanged.Add([this](Vec2) { UpdateContent(); });
    if (_count > 0) Refresh(_count);
}

float PooledScrollRect::Pitch() const {
    return Along(_scroll->IsVertical(), Template->Rect()->Size() + _spacing);
}

float PooledScrollRect::ItemSize() const { return Along(_scroll->IsVertical(), Template->Rect()->Size()); }

float PooledScrollRect::ContentSize() const {
    return Along(_scroll->IsVertical(), _scroll->Content()->Rect()->Size());
}

float PooledScrollRect::Scrolled() const {
    const SceneObject &content = *_scroll->Content(), &viewport = _scroll->Viewport();
    const Box box = content.Rect()->LocalBox(), window = viewport.Rect()->LocalBox();
    const Vec2 place = content.LocalPosition().XY();
    return _scroll->IsVertical() ? place.y + box.max.y - window.max.y : window.min.x - (place.x + box.min.x);
}

void PooledScrollRect::SetScrolled(float way) {
    const float change = way - Scrolled();
    Vec3 place = _scroll->Content()->LocalPosition();
    if (_scroll->IsVertical())
        place.y += change;
    else
        place.x -= change;
    _scroll->Content()->SetLocalPosition(place);
    UpdateContent();
}

void PooledScrollRect::Refresh(int count) {
    _count = count;
    if (!_scroll) return;
    const bool isVertical = _scroll->IsVertical();
    RectTransform& content = *_scroll->Content()->Rect();
    const int lines = (count + _columns - 1) / _columns;
    const float length = std::max(Pitch() * static_cast<float>(lines) - Along(isVertical, _spacing), 0.0f);
    Vec2 size = content.Size();
    const float room = Along(isVertical, _scroll->Viewport().Rect()->Size());
    // An infinite list has to be longer than the visible area, or there would be nothing to scroll.
    (isVertical ? size.y : size.x) = _isInfinite ? std::max(length, room) + Pitch() : length + 2 * _padding;
    content.SetSize(size);
    for (Element& element : _elements) element.index = Resting;  // each item may be another one now
    UpdateContent();
}

void PooledScrollRect::UpdateContent() {
    if (!_scroll || !_fill) return;
    const float pitch = Pitch(), room = Along(_scroll->IsVertical(), _scroll->Viewport().Rect()->Size());
    const int lines = (_count + _columns - 1) / _columns;
    const int visible = static_cast<int>(std::ceil(room / pitch)) + 1;
    const int shown = _isInfinite && _count > 0 ? visible : std::min(visible, lines);
    int above = static_cast<int>(std::floor((Scrolled() - _padding) / pitch));
    if (!_isInfinite) above = std::clamp(above, 0, lines - shown);
    const int wanted = _isInfinite ? shown : std::min(shown * _columns, _count);
    if (static_cast<int>(_elements.size()) != wanted) {
        for (size_t i = static_cast<size_t>(wanted); i < _elements.size(); ++i) {
            if (SceneObject* object = _elements[i].object.Get()) object->Destroy();  // a gap has none
        }
        _elements.resize(static_cast<size_t>(wanted));
        for (Element& element : _elements) element.index = Resting;
    }
    const int first = above * _columns;
    for (int i = first; i < first + wanted; ++i) {
        Element& element = _elements[static_cast<size_t>((i % wanted + wanted) % wanted)];
        if (i >= _count && !_isInfinite) {  // the last line may have gaps
            element.index = Resting;
            if (element.object) element.object->SetActive(false);
            continue;
        }
        if (std::exchange(element.index, i) == i) continue;
        if (!element.object) CreateElement(element);
        element.object->SetActive(true);
        Place(*element.object, i);
        _fill(*element.object, ItemAt(i));
    }
}

void PooledScrollRect::CreateElement(Element& element) {
    SceneObject& object = Template->Copy(_scroll->Content());
    element.object = object;
    auto* button = object.Get<Button>();
    if (!button) return;
    element.clicks = button->AddListener([this, &object] {
        for (const Element& each : _elements) {
            if (each.object == &object) return OnClick.Raise(ItemAt(each.index));
        }
    });
}

void PooledScrollRect::Place(SceneObject& element, int index) const {
    const bool isVertical = _scroll->IsVertical();
    const RectTransform& form = *Template->Rect();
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
    if (!_scroll) return;
    _scroll->SetNormalizedPosition({0, 1});
    UpdateContent();
}

float PooledScrollRect::GetScrollRectNormalizedPosition() const {
    if (!_scroll) return 0;
    const Vec2 position = _scroll->NormalizedPosition();
    return std::clamp(_scroll->IsVertical() ? 1 - position.y : position.x, 0.0f, 1.0f);
}

std::vector<SceneObject*> PooledScrollRect::ActiveElements() const {
    std::vector<const Element*> shown;
    for (const Element& element : _elements) {
        if (element.index != Resting) shown.push_back(&element);
    }
    std::ranges::sort(shown, [](auto* a, auto* b) { return a->index < b->index; });
    std::vector<SceneObject*> objects;
    for (const Element* element : shown) objects.push_back(element->object.Get());
    return objects;
}

SceneObject* PooledScrollRect::ElementOf(int item) const {
    for (const Element& element : _elements) {
        if (element.index != Resting && ItemAt(element.index) == item) return element.object.Get();
    }
    return nullptr;
}

}  // namespace vantrel
