#pragma once

#include "framework/controllers/base_view_controller.h"
#include "framework/ui/localized_text.h"
#include "game/rewards/currency_chip_view.h"

namespace vantrel {

/// The place between the levels.
class LobbyView : public BaseView {
public:
    Ref<CurrencyChipView> _lives, _coins, _clovers;
    Ref<ExtendedButton> _playButton;
    Ref<ExtendedText> _playText;

    BOOST_DESCRIBE_CLASS(LobbyView, (BaseView), (_lives, _coins, _clovers, _playButton, _playText), (), ())
};

class LobbyController : public BaseViewController<LobbyView> {
public:
    LobbyController() { DefaultAssetName = "LobbyView"; }

    void Open();
    void Close();

protected:
    void OnViewLoaded() override;
    void InitializeAutoInTransition() override {}

private:
    void ShowLives();
};

}  // namespace vantrel
