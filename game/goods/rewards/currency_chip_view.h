#pragma once

#include "engine/text/label.h"
#include "engine/ui/image.h"
#include "framework/ui/base_view.h"
#include "framework/ui/extended_button.h"
#include "game/ground/items/items.h"

namespace vantrel {

/// 999,999, but 1.23M: whoever is that rich no longer counts. Never more than there is.
std::string ShortAmount(int64_t amount);

/// Shows how much the player has of something. What is on its way to it does not count yet.
class CurrencyChipView : public BaseView {
public:
    ItemType _kind{};
    Ref<ExtendedButton> _button;
    Ref<Image> _icon;
    Ref<Label> _amountText;

    void Show(int64_t amount);
    int64_t Shown() const { return _shown; }
    /// So many have just arrived.
    void Count(int64_t amount);

private:
    int64_t _shown = 0;

public:
    static constexpr FieldNote fieldNotes[] = {{"_button", MayBeUnset}};

private:
    BOOST_DESCRIBE_CLASS(CurrencyChipView, (BaseView), (_kind, _button, _icon, _amountText), (), ())
};

/// Lets copies of an icon spread and fly, one after the other. `onLanded` comes with the number of each.
void FlyIcons(SceneObject& icon, Vec3 from, Vec3 to, int count, std::function<void(int)> onLanded,
              std::function<void()> onComplete);

/// Lets icons fly from where they were won to their chip, a few for few and more for many. The amount is
/// shared among them; `onComplete` comes with the last one, also when there is nothing to fly.
void FlyCurrency(SceneObject& from, CurrencyChipView& to, int64_t amount, std::function<void()> onComplete);

}  // namespace vantrel
