#pragma once

#include <functional>
#include <vector>

#include "engine/text/label.h"
#include "framework/controllers/base_view_controller.h"
#include "framework/core/base_service.h"

namespace vantrel {

enum class TooltipCloseFlag { None = 0, Click = 1, Delay = 2, ClickOrDelay = 3 };
/// The side of the thing on which a tooltip sits.
enum class TooltipAnchor { Top = 0, Bottom = 1, Left = 2, Right = 3 };

class TooltipView;

struct TooltipData {
    std::string Message;
    Ref<SceneObject> ItemToAttach;
    TooltipAnchor Anchor = TooltipAnchor::Top;
    TooltipCloseFlag CloseFlag = TooltipCloseFlag::Click;
    float CloseDelay = 0;
    Vec2 Offset;
    bool FollowItem = false;
    std::string AssetName;                   ///< another view than the usual one
    std::function<void(TooltipView&)> Fill;  ///< for a view that shows more than a message
    std::function<void()> Closed;            ///< once it is gone, for whatever reason
};

/// A bubble with a text and an arrow for each side.
class TooltipView : public BaseView {
public:
    void SetText(const std::string& text);
    /// Puts the bubble beside the item, and inside the window; the arrow keeps pointing at the item.
    void Place(const SceneObject& item, TooltipAnchor anchor, Vec2 offset);

private:
    Ref<SceneObject> _tooltipRectTransform;
    Ref<Label> _tooltipText;
    std::vector<Ref<SceneObject>> _arrows;  ///< for the bubble above, below, left and right of the item
    Vec2 _padding{60, 50};
    float _maxWidth = 640, _arrowLength = 42;

public:
    static constexpr FieldNote fieldNotes[] = {{"_tooltipText", MayBeUnset}};

private:
    BOOST_DESCRIBE_CLASS(TooltipView, (BaseView), (), (),
                         (_tooltipRectTransform, _tooltipText, _arrows, _padding, _maxWidth, _arrowLength))
};

class TooltipController : public BaseViewController<TooltipView> {
public:
    explicit TooltipController(TooltipData data);
    void Hide();
    /// Hides it if that covers what it points at, which goes for everything but its own parts.
    void HideBehind(const SceneObject& cover);

protected:
    void OnViewLoaded() override;
    void InitializeAutoInTransition() override { In(); }
    void OnChildrenDisposed() override;

private:
    void Place();

    TooltipData _tooltipData;
    Vec2 _window;               ///< its size
    bool _isWindowNew = false;  ///< since the last frame, at whose end all things took their new places
    bool _isHiding = false;
};

/// Explains a thing on the screen. A tooltip goes with a tap or a turn of the wheel, after a while, with the
/// thing, or when a popup comes over it.
class TooltipService : public BaseService {
public:
    /// Shows a tooltip. None when there is nothing to tell.
    TooltipController* ShowTooltip(TooltipData data);
    TooltipController* ShowTooltip(std::string message, SceneObject& item,
                                   TooltipAnchor anchor = TooltipAnchor::Top) {
        return ShowTooltip({.Message = std::move(message), .ItemToAttach = item, .Anchor = anchor});
    }

    /// Takes note of a popup that has come.
    void HideBehind(const SceneObject& cover);

    void Dispose() override;

private:
    void DeleteClosed();

    std::vector<std::shared_ptr<TooltipController>> _tooltips;
};

}  // namespace vantrel
