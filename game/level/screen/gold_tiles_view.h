#pragma once

#include "engine/text/label.h"
#include "framework/ui/base_view.h"

namespace vantrel {

/// Counts the watered tiles of a board that the player has taken. Not shown on a board without any.
class GoldTilesView : public BaseView {
public:
    void Initialize(int tilesCount);
    void UpdateGoldenCount(int count);

private:
    Ref<Label> _goldenCountText;
    int _goldenCount = 0;

    BOOST_DESCRIBE_CLASS(GoldTilesView, (BaseView), (), (), (_goldenCountText))
};

}  // namespace vantrel
