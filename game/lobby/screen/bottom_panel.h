#pragma once

#include "engine/animation/ease.h"
#include "engine/input/pointer_handler.h"
#include "engine/text/label.h"
#include "framework/controllers/sub_controller.h"
#include "framework/ui/extended_button.h"
#include "game/lobby/screen/lobby_page.h"

namespace vantrel {

class BottomPanelButtonView : public ExtendedButton {
public:
    void SetSelected(bool isSelected);

private:
    Ref<SceneObject> _icon;
    Ref<Label> _label;
    float _animationTime = 0.2f;
    Ease _animationEase = Ease::OutBack;
    float _iconSelectedScale = 1.3f, _iconSelectedVerticalPosition = 14;  ///< from where it usually is
    bool _isSelected = false;

    BOOST_DESCRIBE_CLASS(BottomPanelButtonView, (ExtendedButton), (), (),
                         (_icon, _label, _animationTime, _animationEase, _iconSelectedScale,
                          _iconSelectedVerticalPosition))
};

/// The lobby's lower bar: a button for each page, and a mark that follows the pages. Whoever drags the mark
/// drags the pages.
class BottomPanelView : public BaseView, public IDragHandler {
public:
    std::vector<Ref<BottomPanelButtonView>> _buttons;

    BaseController* CreateController(BaseController& parent) override;

    Event<> OnScrollStart, OnScrollEnd;
    Event<float> OnScrollUpdate;  ///< with the pages' new position
    void SetScrollPosition(float position);

    bool WantsDrag(Vec2 way) const override { return std::abs(way.x) > std::abs(way.y); }
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent&) override { OnScrollEnd.Raise(); }

private:
    float PlaceOf(size_t button) const { return _buttons[button]->Object().LocalPosition().x; }
    float PositionAt(Vec2 world) const;

    Ref<SceneObject> _selectionBackground;
    float _position = 0, _dragOffset = 0;

    BOOST_DESCRIBE_CLASS(BottomPanelView, (BaseView), (_buttons), (), (_selectionBackground))
};

class BottomPanelController : public SubController<BottomPanelView> {
public:
    Event<MainScreen> OnScreenSelected;
    void SetButtonActive(int button);

protected:
    void OnViewLoaded() override;
};

}  // namespace vantrel
