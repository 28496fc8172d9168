#pragma once

#include <vector>

#include "engine/text/label.h"
#include "engine/ui/image.h"
#include "framework/ui/base_view.h"
#include "game/goods/occasions/progress_at_stake.h"

namespace vantrel {

/// One thing that would be lost.
class LossView : public BaseView {
public:
    Ref<Image> _icon;
    Ref<Label> _count;

    BOOST_DESCRIBE_CLASS(LossView, (BaseView), (_icon, _count), (), ())
};

/// A row of them, with a plus between two.
class LossRowView : public BaseView {
public:
    /// There is at least one; without a picture, the row is gone. One that follows another jumps.
    void Show(const std::vector<LossWarning>& losses, bool isJumping = false);

private:
    Ref<LossView> _loss;
    Ref<SceneObject> _plus;

    BOOST_DESCRIBE_CLASS(LossRowView, (BaseView), (), (), (_loss, _plus))
};

}  // namespace vantrel
