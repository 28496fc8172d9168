#pragma once

#include "framework/ui/base_view.h"
#include "game/ground/items/items.h"

namespace vantrel {

/// A card with icon and amount for each kind of thing in a reward.
class RewardCardsView : public BaseView {
public:
    void Show(const Items& reward);

private:
    Ref<SceneObject> _card;  ///< copied for each kind
    std::vector<Ref<SceneObject>> _shown;

    BOOST_DESCRIBE_CLASS(RewardCardsView, (BaseView), (), (), (_card))
};

}  // namespace vantrel
