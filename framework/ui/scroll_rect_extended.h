#pragma once

#include "engine/ui/button.h"
#include "framework/ui/pooled_scroll_rect.h"
#include "framework/ui/tweens_collection.h"

namespace vantrel {

/// Makes a row of equal items rest with whole items in sight, and moves it by one with a button at each end.
///
/// It lies beside the `ScrollArea` and the `PooledScrollRect` of a list that runs sideways. A swipe settles
/// the way it went, a list that was let go gently at the nearer end of the window. The buttons go while there
/// is nothing to see on their side; an endless list keeps them.
class ScrollRectExtended : public Component {
public:
    /// Raised when one of the two buttons has come.
    Event<> OnScrollButtonShown;

    /// Brings an item to the middle, at once or in a moment.
    void SetToCenter(int index);
    void TweenToCenter(int index);
    /// Moves the list by so many items to the right, or to the left.
    void TweenFrontOn(int count);
    void TweenBackOn(int count);

    /// The first and the last item that show more than their half.
    int GetMinVisibleIndex() const;
    int GetMaxVisibleIndex() const;

    void OnCreate() override;
    void OnStart() override;
    void OnLateUpdate() override;

private:
    enum class SnapDirection { None, Front, Back };

    /// The window without the list's padding.
    float ScrollSize() const;
    /// How far the list must be scrolled to have the item at the window's start, or at its end.
    float AtStart(int index) const;
    float AtEnd(int index) const;
    float Centered(int index) const;
    /// The nearest place to which the list can be scrolled.
    float Held(float scrolled) const;
    void Tween(float scrolled);
    void Snap();
    void UpdateButtonsState();
    void ShowButton(Button* button, bool isShown);

    bool _enableSnapping = true;
    /// Whether an item always begins at the window's start, but for the list's end.
    bool _snapToFullItemSize = false;
    float _snapVelocityLimit = 25;  ///< units a second; a faster list is left to swing
    float _flickVelocity = 0;       ///< a faster swipe turns to the next item, however little of it shows
    float _tweenDuration = 0.3f;
    Ref<Button> _buttonBack, _buttonNext;

    Ref<ScrollArea> _scroll;
    Ref<PooledScrollRect> _list;
    TweensCollection _tweens;
    Subscriptions _clicks;
    SnapDirection _snapping = SnapDirection::None;
    bool _wasDragging = false;
    int _centerAtStart = -1;  ///< asked for before the list was there

public:
    static constexpr FieldNote fieldNotes[] = {{"_buttonBack", MayBeUnset}, {"_buttonNext", MayBeUnset}};

private:
    BOOST_DESCRIBE_CLASS(ScrollRectExtended, (Component), (), (),
                         (_enableSnapping, _snapToFullItemSize, _snapVelocityLimit, _flickVelocity,
                          _tweenDuration, _buttonBack, _buttonNext))
};

}  // namespace vantrel
