#pragma once

#include "engine/base/contains.h"
#include "framework/ui/base_view.h"
#include "game/ground/items/items.h"

namespace vantrel {

/// Where rewards of some kinds fly to: a counter, or the button that uses them. Of those that can be seen,
/// the newest gets them.
class CurrencyAnimationTarget : public BaseView {
public:
    virtual bool Takes(ItemType kind) const { return Contains(_currencies, kind); }

private:
    std::vector<ItemType> _currencies;

    BOOST_DESCRIBE_CLASS(CurrencyAnimationTarget, (BaseView), (), (), (_currencies))
};

}  // namespace vantrel
