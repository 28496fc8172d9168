#pragma once

#include "framework/platform/sound_player.h"
#include "framework/stage/stage_service.h"
#include "framework/ui/horizontal_scroll_snap.h"
#include "framework/ui/transitions.h"
#include "game/lobby/garden/garden_screen.h"
#include "game/lobby/screen/bottom_panel.h"
#include "game/lobby/screen/lobby_home.h"
#include "game/lobby/screen/top_panel.h"

namespace vantrel {

/// The lobby, where a player is between levels: five pages side by side, what the player owns above them, and
/// the way to each below.
class LobbyView : public BaseView {
public:
    Ref<HorizontalScrollSnap> _scrollSnap;
    Ref<ExtendedButton> _closeShopButton;  ///< leads home
    Ref<FadeTransition> _pagesTransition, _bottomTransition;
    Ref<MusicPlayer> _musicPlayer;
    Ref<CanvasGroup> _veil;  ///< over the garden, behind all pages but the home page

    BOOST_DESCRIBE_CLASS(LobbyView, (BaseView),
                         (_scrollSnap, _closeShopButton, _pagesTransition, _bottomTransition, _musicPlayer,
                          _veil),
                         (), ())
};

class LobbyController : public BaseViewController<LobbyView> {
public:
    LobbyController() { DefaultAssetName = "ScrollableLobbyView"; }

    /// Shows the lobby to a player who comes home, from a level or from the start. False when a beginner is
    /// sent on to the next level instead.
    bool ReturnToLobby();
    /// Greets the player, once the lobby can be seen: first what was won and what is new fly to their places,
    /// then beginners are led into the garden, and then everybody who has something to tell may ask for a
    /// popup.
    void WelcomePlayer();
    void Close();
    /// Leads from the garden to the pages, and from the other pages to the home page.
    void GoBack();

protected:
    void OnViewLoaded() override;
    void InitializeAutoInTransition() override {}

private:
    void Open();
    void FetchPictures();
    void BringRewards();
    void OnRewardsComplete();
    void AskSources();
    void AskWaitingSources();
    void FollowSources();
    bool IsHere() const;
    bool IsAtHome() const;
    void GoToScreen(MainScreen screen);
    void EnterGarden();
    void LeaveGarden();
    void ShowHome(std::function<void()> onShown);
    void FollowPages();
    void FollowBottomPanel();
    void ShowOnly(int page);
    void Moved(float position);

    std::vector<LobbyPageController*> _pages;  ///< in the order of `MainScreen`
    LobbyHomeController* _lobbyHomeController = nullptr;
    GardenScreenController* _gardenController = nullptr;
    TopPanelController* _topPanelController = nullptr;
    BottomPanelController* _bottomPanelController = nullptr;
    bool _isInGarden = false, _isFirstEntry = true;
    bool _areSourcesWaiting = false;  ///< for the player's way back to the home page
    bool _isGardenAwaited = false;    ///< the sources also wait for a beginner's first look at it
    int _lastLevel = 0;               ///< when the sources were last asked
    StageTurn _arrival;
};

}  // namespace vantrel
