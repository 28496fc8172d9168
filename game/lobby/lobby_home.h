#pragma once

#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "game/lobby/lobby_page.h"

namespace vantrel {

/// The page in the middle: the way to the next level, and into the garden behind it.
class LobbyHomeView : public LobbyPageView {
public:
    Ref<ExtendedButton> _playButton, _settingsButton;
    Ref<ExtendedText> _playText;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(LobbyHomeView, (LobbyPageView), (_playButton, _settingsButton, _playText), (), ())
};

class LobbyHomeController : public LobbyPageController {
public:
    void ShowLevel(int level);

protected:
    void OnViewLoaded() override;
    bool IsMyView(const BaseView& view) const override { return dynamic_cast<const LobbyHomeView*>(&view) != nullptr; }

private:
    LobbyHomeView* View() const { return static_cast<LobbyHomeView*>(GetBaseView()); }
};

}  // namespace vantrel
