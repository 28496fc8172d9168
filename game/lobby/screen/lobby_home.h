#pragma once

#include "engine/render/particle_system.h"
#include "engine/ui/image.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "game/lobby/screen/lobby_page.h"

namespace vantrel {

/// The lobby's middle page: the way to the next level, and into the garden behind it.
class LobbyHomeView : public LobbyPageView {
public:
    Ref<ExtendedButton> _playButton, _upgradeButton;
    Ref<ExtendedText> _playText, _playHardText;
    Ref<Image> _progressBar;  ///< of the garden
    Ref<Label> _progressText;
    Ref<SceneObject> _upgradeHint, _menuButton;
    Ref<SceneObject> _chestGo;    ///< what the whole garden will bring
    Ref<SceneObject> _hardLevel;  ///< another face for the play button
    /// Tags at the play button, of which one shows on its usual face.
    Ref<SceneObject> _timeChallenge, _newFeature, _gift;
    Ref<ParticleSystem> _buttonHitParticles;  ///< when a picture of something new lands on the play button
    /// In seconds: how long a picture of something new flies to the play button, and how long its tag is seen
    /// before anything else comes.
    float _moveDuration = 0.45f, _playButtonTagTiming = 0.5f;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(LobbyHomeView, (LobbyPageView),
                         (_playButton, _upgradeButton, _playText, _playHardText, _progressBar, _progressText,
                          _upgradeHint, _menuButton, _chestGo, _hardLevel, _timeChallenge, _newFeature, _gift,
                          _buttonHitParticles, _moveDuration, _playButtonTagTiming),
                         (), ())
};

class LobbyHomeController : public LobbyPageOf<LobbyHomeView> {
public:
    Event<> OnSceneShow;
    /// The same as `Refresh`, for a player who comes back: what is new waits for `BringNews`.
    void Arrive();
    /// Shows the next level, and how far the garden is.
    void Refresh();
    /// Lets what is new in the next level leap up and land on the play button, which then has its tag, once.
    /// Calls back when it has, in the next frame at the earliest.
    void BringNews(std::function<void()> onLanded);
    /// Leads beginners on who can make something grow. False when there is nothing to show.
    bool ShowGardenHint();
    void RepeatGardenHint();
    /// Leads those on who have gone on playing instead, at each visit until they have been in the garden.
    void RemindOfGarden();
    /// Leads players on who have a second garden.
    void ShowMenuHint();

protected:
    void OnViewLoaded() override;

private:
    void ShowGarden();
    /// Makes a picture of the tiles that the next level brings, or another tag when it isn't known which.
    SceneObject& MakePictureOfNews(const SceneObject& tag) const;
    /// Shows what the next level is; of several the first: a coin rush, hard, with a gift, with something
    /// new.
    void ShowLevelTag();

    int _shownLevel = 0;       ///< whose tag the player has seen
    bool _isArriving = false;  ///< the player comes back, and can be brought something
    Ref<SceneObject> _news;    ///< a tag that stays away until its picture has landed
};

}  // namespace vantrel
