#pragma once

#include "engine/text/label.h"
#include "engine/ui/image.h"
#include "framework/ui/base_view.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "framework/ui/timer_text_mesh.h"
#include "game/ground/items/items.h"

namespace vantrel {

/// A power-up's button, which is locked, free or infinite, or shows an amount, an advertisement or a price.
class PowerUpButtonView : public BaseView {
public:
    ItemType _kind{};
    Ref<ExtendedButton> _button;
    Ref<SceneObject> _lockedGroup, _freeGroup, _infiniteGroup, _amountGroup, _watchAdGroup, _priceGroup;
    Ref<SceneObject> _effectGroup;  ///< shines while it can be used
    Ref<Label> _amountText, _priceText;
    Ref<ExtendedText> _lockedText;
    Ref<TimerTextMesh> _infinitePuTimer;

    BaseController* CreateController(BaseController& parent) override;
    void ShowFace(const Ref<SceneObject>& face);
    void SetAvailable(bool isAvailable);

private:
    std::vector<Ref<Image>> _inactiveImages;

    BOOST_DESCRIBE_CLASS(PowerUpButtonView, (BaseView),
                         (_kind, _button, _lockedGroup, _freeGroup, _infiniteGroup, _amountGroup,
                          _watchAdGroup, _priceGroup, _effectGroup, _amountText, _priceText, _lockedText,
                          _infinitePuTimer),
                         (), (_inactiveImages))
};

}  // namespace vantrel
