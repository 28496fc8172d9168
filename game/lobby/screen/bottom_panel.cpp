#include "game/lobby/screen/bottom_panel.h"

#include <algorithm>

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"

namespace vantrel {

namespace {

constexpr Color LabelColor{1, 0.953f, 0.863f, 1}, SelectedLabelColor{0.42f, 0.23f, 0.11f, 1};

}  // namespace

void BottomPanelButtonView::SetSelected(bool isSelected) {
    if (std::exchange(_isSelected, isSelected) == isSelected) return;
    EnableHoverScale(!isSelected);  // its word just fits into the mark
    Tweens& tweens = *Engine().tweens;
    tweens.KillTarget(*_icon);
    Vec3 place = _icon->LocalPosition();
    place.y += isSelected ? _iconSelectedVerticalPosition : -_iconSelectedVerticalPosition;
    _icon->SetLocalPosition(place);
    tweens.Scale(*_icon, isSelected ? _iconSelectedScale : 1, _animationTime)->SetEase(_animationEase);
    tweens.Tint(*_label, isSelected ? SelectedLabelColor : LabelColor, _animationTime);
}

BaseController* BottomPanelView::CreateController(BaseController& parent) {
    return &parent.CreateOver<BottomPanelController>(*this);
}

void BottomPanelView::SetScrollPosition(float position) {
    _position = position;
    const float first = PlaceOf(0), last = PlaceOf(_buttons.size() - 1);
    Vec3 place = _selectionBackground->LocalPosition();
    place.x = first + (last - first) * position;
    _selectionBackground->SetLocalPosition(place);
}

float BottomPanelView::PositionAt(Vec2 world) const {
    const float first = PlaceOf(0), last = PlaceOf(_buttons.size() - 1);
    return (Object().ToLocal(world).x - first) / (last - first);
}

void BottomPanelView::OnBeginDrag(const PointerEvent& event) {
    _dragOffset = _position - PositionAt(event.world);
    OnScrollStart.Raise();
}

void BottomPanelView::OnDrag(const PointerEvent& event) {
    OnScrollUpdate.Raise(std::clamp(PositionAt(event.world) + _dragOffset, 0.0f, 1.0f));
}

void BottomPanelController::OnViewLoaded() {
    for (size_t i = 0; i < View()->_buttons.size(); ++i) {
        Listen(View()->_buttons[i], [this, screen = static_cast<MainScreen>(i)] {
            Vibrate(VibrationTarget::LobbyBottomMenu);
            OnScreenSelected.Raise(screen);
        });
    }
}

void BottomPanelController::SetButtonActive(int button) {
    for (size_t i = 0; i < View()->_buttons.size(); ++i)
        View()->_buttons[i]->SetSelected(static_cast<int>(i) == button);
}

}  // namespace vantrel
