#include "game/lobby/screen/lobby_controller.h"

#include <algorithm>
#include <cmath>

#include "engine/render/draw_groups.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/ui/image.h"
#include "framework/client/reload_service.h"
#include "framework/overlays/toaster_service.h"
#include "framework/platform/feedback.h"
#include "framework/popups/popup_service.h"
#include "framework/states/fsm.h"
#include "framework/store/iap_service.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/occasions/lobby_popup_source.h"
#include "game/goods/shop/shop_feature.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/debug/debug_features.h"
#include "game/ground/states/state_ids.h"
#include "game/level/outcome/level_complete_feature.h"
#include "game/level/play/gameplay_feature.h"
#include "game/lobby/garden/scene_feature.h"
#include "game/lobby/onboarding/lobby_hints_feature.h"
#include "game/lobby/quest/meta_quest_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void LobbyController::OnViewLoaded() {
    _pages = Container().GetChildControllersByType<LobbyPageController>();
    _lobbyHomeController = Container().GetChild<LobbyHomeController>();
    _topPanelController = Container().GetChild<TopPanelController>();
    _bottomPanelController = Container().GetChild<BottomPanelController>();
    _gardenController = Container().GetChild<GardenScreenController>();
    _gardenController->SetCloverChip(*_topPanelController->View()->_clovers);
    Listen(_lobbyHomeController->OnSceneShow, [this] { EnterGarden(); });
    // The store may open only when the player is here already.
    Listen(GetService<IAPService>()->OnPurchasingInitialized, [this](const Result&) {
        if (IsHere()) GetFeature<ShopFeature>()->HandleRestoredPurchases();
    });
    Listen(_gardenController->OnSceneHideStart, [this] { GoBack(); });
    Listen(_gardenController->OnSceneAlone,
           [this](bool isAlone) { _topPanelController->View()->Slide(!isAlone); });
    Listen(_topPanelController->View()->_coinsButton, [this] {
        if (_isInGarden && !_gardenController->CanBeLeft()) return;
        GoToScreen(MainScreen::Shop);
        LeaveGarden();
    });
    Listen(View()->_closeShopButton, [this] { GoToScreen(MainScreen::Home); });
    FollowPages();
    FollowBottomPanel();
    FollowSources();
    GetFeature<LobbyHintsFeature>()->IsAtHome = [self = Ref(this)] { return self && self->IsAtHome(); };
    // A letter that is late may have covered the hint.
    Listen(GetService<PopupService>()->OnNoMorePopupsToShow, [this] {
        if (_isGardenAwaited) AskWaitingSources();
    });
    const int page = View()->_scrollSnap->CurrentPage();
    ShowOnly(page);
    _bottomPanelController->SetButtonActive(page);
    View()->Object().SetActive(false);
}

void LobbyController::FollowPages() {
    HorizontalScrollSnap& scroll = *View()->_scrollSnap;
    Listen(scroll.OnSelectionChangeStart, [this] {
        for (LobbyPageController* page : _pages) page->OnScreenEnable();
    });
    Listen(scroll.OnSelectionChangeEnd, [this](int page) {
        ShowOnly(page);
        AskWaitingSources();
    });
    Listen(scroll.OnSelectionPageChanged, [this](int page) {
        _bottomPanelController->SetButtonActive(page);
        if (page == static_cast<int>(MainScreen::Collection))
            GetFeature<LobbyHintsFeature>()->CollectionSeen();
    });
    Listen(scroll.OnFakeSelectionPageChanged,
           [this](int page) { _bottomPanelController->SetButtonActive(page); });
    Listen(scroll.OnValueChanged, [this](Vec2 position) { Moved(position.x); });
}

void LobbyController::FollowBottomPanel() {
    BottomPanelView& bar = *_bottomPanelController->View();
    HorizontalScrollSnap& scroll = *View()->_scrollSnap;
    Listen(_bottomPanelController->OnScreenSelected, [this](MainScreen screen) { GoToScreen(screen); });
    Listen(bar.OnScrollStart, [&scroll] { scroll.Hold(); });
    Listen(bar.OnScrollUpdate, [&scroll](float position) { scroll.SetNormalizedPosition({position, 0}); });
    Listen(bar.OnScrollEnd, [&scroll] { scroll.ScrollToClosest(); });
}

void LobbyController::Moved(float position) {
    const float size = View()->_scrollSnap->PageSize();
    for (size_t i = 0; i < _pages.size(); ++i) {
        const float distance = std::abs(position - size * static_cast<float>(i)) / size;
        _pages[i]->OnScreenPositionChange(std::max(1 - distance, 0.0f));
    }
    // The bar with the player's lives and coins belongs to the page in the middle and leaves with it.
    const float home = size * static_cast<float>(MainScreen::Home);
    const float away = std::min(std::abs(position - home) / size, 1.0f);
    _topPanelController->View()->SetBarOutValue(away);
    View()->_veil->SetAlpha(away);
    _bottomPanelController->View()->SetScrollPosition(position);
}

void LobbyController::ShowOnly(int page) {
    for (size_t i = 0; i < _pages.size(); ++i) {
        if (static_cast<int>(i) != page) _pages[i]->OnScreenDisable();
    }
}

void LobbyController::GoToScreen(MainScreen screen) {
    View()->_scrollSnap->ChangePage(static_cast<int>(screen));
}

void LobbyController::EnterGarden() {
    if (std::exchange(_isInGarden, true)) return;
    View()->_pagesTransition->Out({});
    View()->_bottomTransition->Out({});
    _gardenController->OnSceneShow();
}

void LobbyController::GoBack() {
    if (!_isInGarden) return GoToScreen(MainScreen::Home);
    _gardenController->CanBeLeft() ? LeaveGarden() : _gardenController->GoBack();
}

void LobbyController::LeaveGarden() {
    if (!std::exchange(_isInGarden, false)) return;
    _isGardenAwaited = false;
    _gardenController->Close();
    ShowHome(WhileAlive([this] { AskWaitingSources(); }));
    _lobbyHomeController->Refresh();
}

void LobbyController::ShowHome(std::function<void()> onShown) {
    View()->_pagesTransition->In(std::move(onShown));
    View()->_bottomTransition->In({});
}

bool LobbyController::ReturnToLobby() {
    const bool isCompleted = GetFeature<SceneFeature>()->IsCurrentSceneCompleted();
    TrackEvent(BIAnalyticsEvent::lobby_shown, {{"scene_status", isCompleted ? "completed" : "in_progress"}});
    for (ILobbyPopupSource* source : PopupSourcesInTurn(*GetService<FeatureResolver>()))
        source->CheckEventSchedule();
    // Beginners learn by playing, and go straight on to the next level. One that can't be opened would send
    // them back here, again and again.
    auto* gameplay = GetFeature<GameplayFeature>();
    const bool isSentOn = GetFeature<UserStateFeature>()->IsFirstLogin() && !gameplay->HasFailedToOpen();
    isSentOn ? gameplay->GoToGameplay() : Open();
    return !isSentOn;
}

void LobbyController::WelcomePlayer() {
    // The advertisement comes first, or it would cover what arrives.
    const auto bringRewards = WhileAlive([this] { BringRewards(); });
    if (!std::exchange(_isFirstEntry, false)) return bringRewards();
    GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::AppOpen, bringRewards);
}

/// Nothing covers what flies, and nobody leaves before it has landed.
void LobbyController::BringRewards() {
    const auto openDoor = WhileAlive([this] {
        _arrival.End();
        OnRewardsComplete();
    });
    const auto bringTiles = WhileAlive([this, openDoor] {
        _arrival.Ask(GetService<StageService>(), StageRole::Show, [this, openDoor] {
            GetFeature<MetaQuestFeature>()->BringCollectedTiles(
                [this, openDoor] { _lobbyHomeController->BringNews(openDoor); });
        });
    });
    GetFeature<LevelCompleteFeature>()->GrantLevelRewards(bringTiles);
}

bool LobbyController::IsHere() const {
    const auto* states = GetService<ClientFSM>();
    return states->IsIn(StateId::Lobby) && !states->IsTransitionActive();
}

void LobbyController::OnRewardsComplete() {
    if (!IsHere()) return;
    View()->Object().Get<CanvasGroup>()->SetBlocksTouches(true);
    GetService<PopupService>()->ChangeBlockState(false);
    GetService<ToasterService>()->UnBlock();
    GetFeature<ShopFeature>()->HandleRestoredPurchases();
    // A popup that is shown now would be shown once more after the restart.
    if (GetService<ReloadService>()->IsRestartDue()) return;
    // A beginner is shown the garden first.
    _areSourcesWaiting = _isGardenAwaited = _lobbyHomeController->ShowGardenHint();
    if (!_areSourcesWaiting) AskSources();
}

void LobbyController::AskSources() {
    if (GetFeature<DebugSkipAnimationFeature>()->Skips(DebugSkip::SkipLobbyPopups)) return;
    const int level = GetFeature<GameplayFeature>()->CurrentLevel();
    const bool isGoodMoment = std::exchange(_lastLevel, level) != level;
    for (ILobbyPopupSource* source : PopupSourcesInTurn(*GetService<FeatureResolver>())) {
        if (isGoodMoment || !source->WaitsForBetterMoment()) source->CheckAndShowPopup();
    }
    _lobbyHomeController->ShowMenuHint();
    _lobbyHomeController->RemindOfGarden();
}

bool LobbyController::IsAtHome() const {
    return !_isInGarden && View()->_scrollSnap->CurrentPage() == static_cast<int>(MainScreen::Home);
}

void LobbyController::AskWaitingSources() {
    if (!IsAtHome()) return;
    if (_isGardenAwaited) return _lobbyHomeController->RepeatGardenHint();
    if (std::exchange(_areSourcesWaiting, false)) AskSources();
}

/// Lets the features show news that arrive later: on the home page, not over the shop or the garden. While
/// the player is still arriving, `AskSources` is about to ask them.
void LobbyController::FollowSources() {
    for (ILobbyPopupSource* source : PopupSourcesInTurn(*GetService<FeatureResolver>())) {
        Listen(source->OnNews, [this, source] {
            if (!IsHere() || GetService<PopupService>()->IsLogicallyBlocked()) return;
            // A popup would put the restart off until it is closed.
            if (GetService<ReloadService>()->IsRestartDue()) return;
            _areSourcesWaiting = _areSourcesWaiting || !IsAtHome();
            const bool isSkipped = GetFeature<DebugSkipAnimationFeature>()->Skips(DebugSkip::SkipLobbyPopups);
            if (!_areSourcesWaiting && !isSkipped) source->CheckAndShowPopup();
        });
    }
}

void LobbyController::Open() {
    View()->Object().SetActive(true);
    if (std::exchange(_isInGarden, false)) ShowHome({});
    View()->Object().Get<CanvasGroup>()->SetBlocksTouches(false);
    _topPanelController->ShowLives();
    _lobbyHomeController->Arrive();
    _gardenController->ShowAvailableItems();
    FetchPictures();
    In();
    View()->_musicPlayer->PlayMusic(0);
}

/// The shop and the cards of all gardens need the largest pictures of the lobby. Their pages would stumble as
/// they slide in for the first time, and so would a sale, whose picture lies among those of the shop. Now the
/// loading screen still covers everything.
void LobbyController::FetchPictures() {
    for (const MainScreen screen : {MainScreen::Shop, MainScreen::Collection}) {
        const auto& page = *_pages.at(static_cast<size_t>(screen))->View();
        for (const Image* image : page.Object().GetAllBelow<Image>()) {
            const Sprite* sprite = image->GetSprite();
            if (sprite && sprite->texture) page.Engine().renderer->Fetch(*sprite->texture);
        }
    }
}

void LobbyController::Close() {
    if (!View()) return;
    _areSourcesWaiting = _isGardenAwaited = false;
    // From the garden, home comes back only with the player: now it would shine through.
    if (_isInGarden) _gardenController->Close();
    GoToScreen(MainScreen::Home);
    if (!View()->IsActive()) return _gardenController->HideAllItems();
    constexpr float fadeTime = 0.35f;
    _gardenController->HideAllItems(fadeTime);
    // The level is built behind it meanwhile, and can be played at once.
    View()->Object().Get<CanvasGroup>()->SetBlocksTouches(false);
    Out();
}

}  // namespace vantrel
