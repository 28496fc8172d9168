#pragma once

#include "engine/animation/tween.h"
#include "engine/ui/image.h"
#include "framework/ui/base_view.h"
#include "game/goods/rewards/package_view_v2.h"

namespace vantrel {

class CanvasGroup;
class Label;

/// A gift on the way through a month: what it holds, and the day that brings it.
class MonthGiftView : public BaseView {
public:
    /// Shows the gift. `share` says where it stands on the whole way.
    void Show(int day, float share, const Items& reward, bool isReached);
    /// Gives the gift when its day is reached: `pay` pays it, it flies from here, and `next` comes when the
    /// player has all of it.
    void Give(const Items& reward, const std::function<void()>& pay, std::function<void()> next);

    int _day = 0;  ///< of its own, and what that brings, for when nobody sets others
    Items _items;

private:
    Ref<Label> _dayLabel;
    Ref<SceneObject> _check;
    Ref<PackageViewV2> _reward;
    Ref<CanvasGroup> _canvasAlpha;  ///< fades once the gift is paid

    BOOST_DESCRIBE_CLASS(MonthGiftView, (BaseView), (_day, _items), (),
                         (_dayLabel, _check, _reward, _canvasAlpha))
};

/// The bar on which the gifts of a month stand.
class MonthProgressView : public Component {
public:
    void Show(int days, int daysInMonth);
    TweenPtr Grow(int days, int daysInMonth);

private:
    Ref<Image> _fill;
    float _growTime = 0.5f;

    BOOST_DESCRIBE_CLASS(MonthProgressView, (Component), (), (), (_fill, _growTime))
};

}  // namespace vantrel
