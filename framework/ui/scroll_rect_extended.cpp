/*
 * Settles a pooled list on item boundaries and pages through it with two buttons. Places are
 * scroll distances: AtStart, AtEnd and Centered turn an index into one, Held keeps it in range,
 * and Tween moves the list there. After a drag, Snap either tweens at once or leaves a direction
 * in _snapping, which OnLateUpdate acts on when the list is slow enough. A new drag cancels both.
 */
#include "framework/ui/scroll_rect_extended.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/tweens.h"
#include "engine/base/log.h"
#include "engine/scene/scene.h"

namespace vantrel {

void ScrollRectExtended::OnCreate() {
    _scroll = Object().Get<ScrollArea>();
    _list = Object().Get<PooledScrollRect>();
    if (!_scroll || !_list) {
        // A null list marks the component as unusable: OnLateUpdate then does nothing and
        // SetToCenter only stores its index.
        _list = nullptr;
        return LogError("a ScrollRectExtended needs a ScrollArea and a PooledScrollRect on its object",
                        Object().Name());
    }
    if (_buttonBack) _clicks.push_back(_buttonBack->AddListener([this] { TweenBackOn(1); }));
    if (_buttonNext) _clicks.push_back(_buttonNext->AddListener([this] { TweenFrontOn(1); }));
}

void ScrollRectExtended::OnStart() {
    if (_centerAtStart >= 0) SetToCenter(_centerAtStart);
}

float ScrollRectExtended::ScrollSize() const {
    const Vec2 window = _scroll->Viewport().Rect()->Size();
    return (_scroll->IsVertical() ? window.y : window.x) - 2 * _list->Padding();
}

float ScrollRectExtended::AtStart(int index) const { return _list->Pitch() * static_cast<float>(index); }

// With items of 100, a pitch of 110 and a window of 300, item 3 begins at 330, so a scroll of 130
// puts its end at the window's end. Centered takes the mean of both, 230.
float ScrollRectExtended::AtEnd(int index) const { return AtStart(index) + _list->ItemSize() - ScrollSize(); }

float ScrollRectExtended::Centered(int index) const { return (AtStart(index) + AtEnd(index)) / 2; }

float ScrollRectExtended::Held(float scrolled) const {
    if (_list->IsInfinite()) return scrolled;
    const float end = _list->ContentSize() - 2 * _list->Padding() - ScrollSize();
    // Content shorter than the window makes the end negative; it is raised to 0 because std::clamp
    // needs its upper bound no lower than its lower one.
    return std::clamp(scrolled, 0.0f, std::max(end, 0.0f));
}

int ScrollRectExtended::GetMinVisibleIndex() const {
    const float items = _list->Scrolled() / _list->Pitch(), whole = std::floor(items);
    // Scrolled by 170 at a pitch of 110, item 1 has lost 60 of its 100 units, more than half, so
    // item 2 counts as the first.
    const bool isHidden = (items - whole) * _list->Pitch() > _list->ItemSize() / 2;
    return static_cast<int>(whole) + (isHidden ? 1 : 0);
}

int ScrollRectExtended::GetMaxVisibleIndex() const {
    const float items = (ScrollSize() + _list->Scrolled()) / _list->Pitch(), whole = std::floor(items);
    // When snapping to full items, the last one must show all but a unit, which leaves room for
    // rounding; otherwise half is enough.
    const float least = _snapToFullItemSize ? _list->ItemSize() - 1 : _list->ItemSize() / 2;
    const bool isSeen = (items - whole) * _list->Pitch() > least;
    return static_cast<int>(whole) - (isSeen ? 0 : 1);
}

void ScrollRectExtended::SetToCenter(int index) {
    if (!_list) {
        _centerAtStart = index;
        return;
    }
    _tweens.KillAllTweens();
    _scroll->StopMovement();
    _list->SetScrolled(Held(Centered(index)));
}

void ScrollRectExtended::TweenToCenter(int index) { Tween(Centered(index)); }
void ScrollRectExtended::TweenBackOn(int count) { Tween(AtStart(GetMinVisibleIndex() - count)); }

void ScrollRectExtended::TweenFrontOn(int count) {
    if (!_snapToFullItemSize) return Tween(AtEnd(GetMaxVisibleIndex() + count));
    const float end = AtEnd(_list->TotalElementsCount() - 1);
    // Within half an item of the end the list goes to the end itself. Ten items of 100 at a pitch
    // of 110 in a window of 300 end at 790, so this applies beyond 740.
    const bool isLastHalfSeen = !_list->IsInfinite() && _list->Scrolled() > end - _list->ItemSize() / 2;
    Tween(isLastHalfSeen ? end : AtStart(GetMinVisibleIndex() + count));
}

void ScrollRectExtended::Tween(float scrolled) {
    // Clearing the direction makes a pending snap start one tween, not a new one in each late
    // update.
    _snapping = SnapDirection::None;
    _tweens.KillAllTweens();
    _scroll->StopMovement();
    _tweens.Register(Engine().tweens->To<float>(
        this, [this] { return _list->Scrolled(); }, [this](float way) { _list->SetScrolled(way); },
        Held(scrolled), _tweenDuration));
}

/// Snaps to an item in the direction in which the list moves; if it stands still, to the nearest one.
void ScrollRectExtended::Snap() {
    const Vec2 velocity = _scroll->Velocity();
    // Content that moves left brings later items into sight, so the horizontal velocity changes
    // its sign to make forward positive.
    const float forward = _scroll->IsVertical() ? velocity.y : -velocity.x;
    const float here = _list->Scrolled();
    if (_flickVelocity > 0 && std::abs(forward) > _flickVelocity) {
        const float items = here / _list->Pitch();
        // From 170 at a pitch of 110, a forward flick goes to item 2 at 220 and a backward one to
        // item 1 at 110.
        return Tween(AtStart(static_cast<int>(forward > 0 ? std::ceil(items) : std::floor(items))));
    }
    const bool isEndNearer =
        std::abs(AtEnd(GetMaxVisibleIndex()) - here) < std::abs(AtStart(GetMinVisibleIndex()) - here);
    const bool goesFront = std::abs(forward) < 0.01f ? isEndNearer : forward > 0;
    _snapping = goesFront ? SnapDirection::Front : SnapDirection::Back;
}

void ScrollRectExtended::OnLateUpdate() {
    if (!_list) return;
    if (_scroll->Dragging()) {
        _tweens.KillAllTweens();
        _snapping = SnapDirection::None;
    } else if (_wasDragging && _enableSnapping) {
        // _wasDragging still holds the last update's state here, so this runs once, in the first
        // update after the release.
        Snap();
    }
    _wasDragging = _scroll->Dragging();
    const Vec2 velocity = _scroll->Velocity();
    const bool isSlow = std::max(std::abs(velocity.x), std::abs(velocity.y)) <= _snapVelocityLimit;
    if (_snapping == SnapDirection::Front && isSlow)
        TweenFrontOn(0);
    else if (_snapping == SnapDirection::Back && isSlow)
        TweenBackOn(0);
    UpdateButtonsState();
}

void ScrollRectExtended::UpdateButtonsState() {
    const bool isEndless = _list->IsInfinite();
    ShowButton(_buttonBack.Get(), isEndless || GetMinVisibleIndex() > 0);
    ShowButton(_buttonNext.Get(), isEndless || GetMaxVisibleIndex() < _list->TotalElementsCount() - 1);
}

void ScrollRectExtended::ShowButton(Button* button, bool isShown) {
    // Returning when the state is unchanged keeps the event to the moment a button appears.
    if (!button || button->Object().IsActive() == isShown) return;
    button->Object().SetActive(isShown);
    if (isShown) OnScrollButtonShown.Raise();
}

}  // namespace vantrel
