#include "framework/overlays/tooltip_service.h"

#include <algorithm>

#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "framework/controllers/controller_factory.h"
#include "framework/flow/mono_service.h"
#include "framework/flow/timer_service.h"

namespace vantrel {

namespace {

/// An object's bounds in the space of another one.
Box TransformBoundsTo(const SceneObject& item, const SceneObject& space) {
    if (!item.Rect()) {
        const Vec2 place = space.ToLocal({item.WorldPosition().x, item.WorldPosition().y});
        return {place, place};
    }
    const Box local = item.Rect()->LocalBox();
    Box bounds;
    bool isFirst = true;
    for (const Vec2 corner : {local.min, {local.min.x, local.max.y}, local.max, {local.max.x, local.min.y}}) {
        const Vec2 point = space.ToLocal(item.ToWorld(corner));
        bounds.min = isFirst ? point : Vec2{std::min(bounds.min.x, point.x), std::min(bounds.min.y, point.y)};
        bounds.max = isFirst ? point : Vec2{std::max(bounds.max.x, point.x), std::max(bounds.max.y, point.y)};
        isFirst = false;
    }
    return bounds;
}

/// How far to move a span from `low` to `high` so that it lies between `min` and `max`. One that is too long
/// ends at `max`.
float ShiftInside(float low, float high, float min, float max) {
    if (high > max) return max - high;
    return low < min ? min - low : 0;
}

}  // namespace

void TooltipView::SetText(const std::string& text) {
    _tooltipText->SetText(text);
    _tooltipRectTransform->Rect()->SetSize(_tooltipText->SizeWithin(_maxWidth) + _padding * 2);
}

void TooltipView::Place(const SceneObject& item, TooltipAnchor anchor, Vec2 offset) {
    const Box target = TransformBoundsTo(item, Object());
    const Vec2 center = (target.min + target.max) * 0.5f;
    const Vec2 half = _tooltipRectTransform->Rect()->Size() * 0.5f;
    Vec2 place = center, tip = center;
    switch (anchor) {
        case TooltipAnchor::Top:
            tip.y = target.max.y, place.y = tip.y + _arrowLength + half.y;
            break;
        case TooltipAnchor::Bottom:
            tip.y = target.min.y, place.y = tip.y - _arrowLength - half.y;
            break;
        case TooltipAnchor::Left:
            tip.x = target.min.x, place.x = tip.x - _arrowLength - half.x;
            break;
        case TooltipAnchor::Right:
            tip.x = target.max.x, place.x = tip.x + _arrowLength + half.x;
            break;
    }
    place = place + offset;
    tip = tip + offset;
    constexpr Vec2 edge{20, 20};                    // of the window, which no bubble touches
    const Box window = Engine().camera->Visible();  // a wide one has buttons beside the canvas
    const Box area{Object().ToLocal(window.min) + edge, Object().ToLocal(window.max) - edge};
    place.x += ShiftInside(place.x - half.x, place.x + half.x, area.min.x, area.max.x);
    place.y += ShiftInside(place.y - half.y, place.y + half.y, area.min.y, area.max.y);
    _tooltipRectTransform->SetLocalPosition({place.x, place.y, 0});
    for (size_t side = 0; side < _arrows.size(); ++side) {
        const bool isMine = side == static_cast<size_t>(anchor);
        _arrows[side]->SetActive(isMine);
        if (!isMine) continue;
        const Vec3 arrow = _arrows[side]->LocalPosition();
        const bool isBesideX = anchor == TooltipAnchor::Top || anchor == TooltipAnchor::Bottom;
        _arrows[side]->SetLocalPosition(isBesideX ? Vec3{tip.x - place.x, arrow.y, 0}
                                                  : Vec3{arrow.x, tip.y - place.y, 0});
    }
}

TooltipController::TooltipController(TooltipData data) : _tooltipData(std::move(data)) {
    DefaultAssetName = "TooltipView";
    ConfigAssetName = _tooltipData.AssetName;
}

void TooltipController::OnViewLoaded() {
    if (!_tooltipData.Message.empty()) View()->SetText(_tooltipData.Message);
    if (_tooltipData.Fill) _tooltipData.Fill(*View());
    if (_tooltipData.ItemToAttach) Place();
    _window = View()->Engine().camera->Visible().Size();
    const int closes = static_cast<int>(_tooltipData.CloseFlag);
    if ((closes & static_cast<int>(TooltipCloseFlag::Delay)) && _tooltipData.CloseDelay > 0) {
        GetService<TimerService>()->StartTimer(_tooltipData.CloseDelay, WhileAlive([this] { Hide(); }));
    }
    Listen(GetService<MonoService>()->OnUpdate, [this, closes](float) {
        if (!_tooltipData.ItemToAttach || !_tooltipData.ItemToAttach->IsActive()) return Dispose();
        const Engine& engine = Factory()->GetScene().Engine();
        if (_tooltipData.FollowItem || _isWindowNew) Place();
        const Vec2 window = engine.camera->Visible().Size();
        _isWindowNew = std::exchange(_window, window) != window;
        const Input& input = *engine.input;
        // The wheel may move the item away, as a finger would, and the back key may lead to another screen.
        const bool isTouched = input.HasAnyInputBegan() || input.HasWheelTurned() || input.WentBack();
        if (isTouched && (closes & static_cast<int>(TooltipCloseFlag::Click))) Hide();
    });
}

void TooltipController::Place() {
    View()->Place(*_tooltipData.ItemToAttach, _tooltipData.Anchor, _tooltipData.Offset);
}

void TooltipController::Hide() {
    if (std::exchange(_isHiding, true)) return;
    Out(WhileAlive([this] { Dispose(); }));
}

void TooltipController::HideBehind(const SceneObject& cover) {
    if (!IsDisposed() && _tooltipData.ItemToAttach && _tooltipData.ItemToAttach->GetTopParent() != &cover)
        Hide();
}

void TooltipController::OnChildrenDisposed() {
    if (const auto closed = std::exchange(_tooltipData.Closed, {})) closed();
}

TooltipController* TooltipService::ShowTooltip(TooltipData data) {
    auto* factory = GetService<ControllerFactory>();
    if ((data.Message.empty() && !data.Fill) || !factory) return nullptr;
    data.Closed = [this, closed = std::move(data.Closed)] {
        if (closed) closed();
        DeleteClosed();
    };
    const auto tooltip = factory->Create<TooltipController>(std::move(data));
    _tooltips.push_back(tooltip);
    tooltip->Initialize();
    return tooltip.get();
}

/// Whoever has shown a tooltip sees by its reference whether it is still there.
void TooltipService::DeleteClosed() {
    std::erase_if(_tooltips, [](const auto& shown) {
        if (shown->IsDisposed()) shown->DeleteAfterFrame(shown);
        return shown->IsDisposed();
    });
}

void TooltipService::HideBehind(const SceneObject& cover) {
    for (const auto& tooltip : std::vector(_tooltips)) tooltip->HideBehind(cover);
}

void TooltipService::Dispose() {
    for (const auto& tooltip : std::exchange(_tooltips, {})) tooltip->Dispose();
    BaseService::Dispose();
}

}  // namespace vantrel
