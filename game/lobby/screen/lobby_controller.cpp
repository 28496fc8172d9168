#include "game/lobby/screen/lobby_controller.h"

#include "framework/platform/feedback.h"

#include <algorithm>
#include <cmath>

namespace vantrel {

void LobbyController::OnViewLoaded() {
    _pages = Container().GetChildControllersByType<LobbyPageController>();
    _home = Container().GetChild<LobbyHomeController>();
    _topPanel = Container().GetChild<TopPanelController>();
    _bottomPanel = Container().GetChild<BottomPanelController>();
    _garden = Container().GetChild<GardenScreenController>();
    _garden->SetCloverChip(*_topPanel->View()->_clovers);
    Listen(_home->OnGardenClick, [this] { EnterGarden(); });
    Listen(_garden->OnSceneHide, [this] { LeaveGarden(); });
    Listen(_topPanel->View()->_coinsButton, [this] {
        LeaveGarden();
        GoToScreen(MainScreen::Shop);
    });
    FollowPages();
    FollowBottomPanel();
    const int page = View()->_scrollSnap->CurrentPage();
    ShowOnly(page);
    _bottomPanel->SetButtonActive(page);
    View()->Object().SetActive(false);
}

void LobbyController::FollowPages() {
    HorizontalScrollSnap& scroll = *View()->_scrollSnap;
    Listen(scroll.OnSelectionChangeStart, [this] {
        for (LobbyPageController* page : _pages) page->OnScreenEnable();
    });
    Listen(scroll.OnSelectionChangeEnd, [this](int page) { ShowOnly(page); });
    Listen(scroll.OnSelectionPageChanged, [this](int page) { _bottomPanel->SetButtonActive(page); });
    Listen(scroll.OnFakeSelectionPageChanged, [this](int page) { _bottomPanel->SetButtonActive(page); });
    Listen(scroll.OnValueChanged, [this](Vec2 position) { Moved(position.x); });
}

void LobbyController::FollowBottomPanel() {
    BottomPanelView& bar = *_bottomPanel->View();
    HorizontalScrollSnap& scroll = *View()->_scrollSnap;
    Listen(_bottomPanel->OnScreenSelected, [this](MainScreen screen) { GoToScreen(screen); });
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
    // What the player owns belongs to the page in the middle and leaves with it.
    const float home = size * static_cast<float>(MainScreen::Home);
    _topPanel->View()->SetBarOutValue(std::min(std::abs(position - home) / size, 1.0f));
    _bottomPanel->View()->SetScrollPosition(position);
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
    _garden->OnSceneShow();
}

bool LobbyController::LeaveGarden() {
    if (!std::exchange(_isInGarden, false)) return false;
    _garden->Close();
    View()->_pagesTransition->In({});
    View()->_bottomTransition->In({});
    _home->Refresh();
    return true;
}

void LobbyController::Open() {
    View()->Object().SetActive(true);
    _topPanel->Refresh();
    _home->Refresh();
    _garden->ShowAvailableItems();
    In();
    PlayMusic("music_lobby");
}

void LobbyController::Close() {
    if (!View()) return;
    LeaveGarden();
    _garden->HideAllItems();
    GoToScreen(MainScreen::Home);
    View()->Object().SetActive(false);
}

}  // namespace vantrel
