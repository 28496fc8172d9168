#pragma once

#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "game/lobby/screen/lobby_page.h"

namespace vantrel {

/// The lobby's middle page: the way to the next level, and into the garden behind it.
class LobbyHomeView : public LobbyPageView {
public:
    Ref<ExtendedButton> _playButton, _upgradeButton;
    Ref<ExtendedText> _playText;
    Ref<Label> _upgradeText;
    Ref<SceneObject> _upgradeHint, _menuButton;
    Ref<SceneObject> _hardLevel, _coinRush, _newFeature,
        _gift;  ///< tags at the play button, of which one shows

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(LobbyHomeView, (LobbyPageView),
                         (_playButton, _upgradeButton, _playText, _upgradeText, _upgradeHint, _menuButton,
                          _hardLevel, _coinRush, _newFeature, _gift),
                         (), ())
};

class LobbyHomeController : public LobbyPageOf<LobbyHomeView> {
public:
    Event<> OnGardenClick;
    /// The next level, and how far the garden is.
    void Refresh();
    /// For beginners, when nothing else is on the screen.
    void ShowHints();
    /// Calls back when nothing flies to the play button any more, in the next frame at the earliest.
    void WaitForIconJump(std::function<void()> onLanded);

protected:
    void OnViewLoaded() override;

private:
    void ShowGarden();
    /// The first of these that it is: a coin rush, hard, with a gift, with something new.
    void ShowLevelTag();
    /// What is new leaps up, hangs for a moment, and lands on the play button.
    void PlayIconJump(SceneObject& tag);

    int _shownLevel = 0;  ///< whose tag the player has seen
    bool _isIconFlying = false;
    std::function<void()> _onLanded;
};

}  // namespace vantrel
