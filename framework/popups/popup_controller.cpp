#include "framework/popups/popup_controller.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/class_name.h"
#include "framework/flow/mono_service.h"
#include "framework/overlays/ui_blocker.h"
#include "framework/platform/sound_service.h"
#include "framework/popups/popup_service.h"
#include "framework/ui/view_name.h"

namespace vantrel {

PopupControllerCore::PopupControllerCore() = default;
PopupControllerCore::~PopupControllerCore() = default;

int PopupControllerCore::Id() {
    if (_id < 0) {
        if (auto* service = GetService<PopupService>()) _id = service->GiveNextPopupId();
    }
    return _id;
}

std::string PopupControllerCore::TypeName() const { return _typeName.empty() ? ClassName(*this) : _typeName; }

void PopupControllerCore::Use(const NamedView& view) {
    DefaultAssetName = view.view;
    _typeName = view.name + "Controller";
}

void PopupControllerCore::InitByService(std::shared_ptr<const PopupOptions> options, PopupService& service) {
    _popupService = &service;
    _popupOptions = std::move(options);
    Id();
    SetPopupState(PopupState::Queued);
    // What was asked for during a transition is done once it has ended.
    if (auto* mono = GetService<MonoService>()) {
        _updates = mono->OnUpdate.Add([this](float) {
            if (std::exchange(_hasPopupStateChangedAndNeedUpdate, false)) CheckExecuteHideShow();
        });
    }
}

void PopupControllerCore::SetPopupState(PopupState state) {
    if (state == _state || _state == PopupState::Closed) return;
    _state = state;
    _hasPopupStateChangedAndNeedUpdate =
        state >= PopupState::FinishedLoadingAssets && state < PopupState::Closed;
    OnStateChange.Raise(*this);
    if (state == PopupState::Closed) OnClose.Raise(*this);
}

void PopupControllerCore::TrySetIntention(PopupIntention intention) {
    if (_intention == PopupIntention::Close) return;
    _intention = intention;
    TakeTouchesOrNot();
}

/// Whoever is leaving takes no more touches, however slowly it goes: a second tap would pay once more.
void PopupControllerCore::TakeTouchesOrNot() {
    const BasePopupView* view = PopupView();
    const bool isLeaving = _intention == PopupIntention::Hide || _intention == PopupIntention::Close;
    if (view) view->Object().Get<Canvas>()->SetDeaf(isLeaving || _debounce);
}

void PopupControllerCore::Debounce() {
    const BasePopupView& view = *PopupView();
    if (_debounce) _debounce->Kill();
    _debounce = view.Engine().tweens->DelayedCall(&view, view.DeafTime(), {})->OnEnd([this] {
        _debounce = nullptr;
        TakeTouchesOrNot();
    });
    TakeTouchesOrNot();
}

void PopupControllerCore::CheckExecuteHideShow() {
    const bool wantsShow = _intention == PopupIntention::Show;
    const bool wantsHide = _intention == PopupIntention::Hide || _intention == PopupIntention::Close;
    if (_state == PopupState::FinishedLoadingAssets && (wantsShow || wantsHide))
        ExecuteShow();
    else if (_state == PopupState::Hidden && wantsShow)
        ExecuteShow();
    else if (_state == PopupState::Shown && wantsHide)
        ExecuteHide();
}

void PopupControllerCore::ExecuteShow() {
    SetPopupState(PopupState::ShowTransition);
    Debounce();
    StartAutoInTransition(WhileAlive([this](const Result&) {
        ++_shownTimes;
        if (const auto seen = std::exchange(Seen, {})) seen();
        SetPopupState(PopupState::Shown);
    }));
    if (_uiBlockerController && DarkensScreen()) _uiBlockerController->View()->SetShade(true);
}

void PopupControllerCore::ExecuteHide() {
    SetPopupState(PopupState::HideTransition);
    StartAutoOutTransition(WhileAlive([this](const Result&) { SetPopupState(PopupState::Hidden); }));
    if (!_uiBlockerController || !DarkensScreen()) return;
    if (_popupService->StaysDarkAfter(*this))
        _uiBlockerController->View()->KeepShadeForNext();
    else
        _uiBlockerController->View()->SetShade(false);
}

void PopupControllerCore::TryShow() {
    TrySetIntention(PopupIntention::Show);
    CheckExecuteHideShow();
}

void PopupControllerCore::TryHide() {
    TrySetIntention(PopupIntention::Hide);
    CheckExecuteHideShow();
}

void PopupControllerCore::TryBeginClose() {
    if (_intention == PopupIntention::Close) return;
    _popupService->EmitAnalytics(*this, EventCategory::intent, EventName::popup_closed);
    TrySetIntention(PopupIntention::Close);
    // The second of two quick taps on its button falls on what comes to light there.
    const Scene& scene = Factory()->GetScene();
    Input& input = *scene.Engine().input;
    if (IsWorking(_state) && input.Click() != 0) input.Debounce(scene);
    _blockerClicks.End();
    if (auto* back = GetService<BackHandleService>()) back->Unregister(*this);
    CheckExecuteHideShow();
}

void PopupControllerCore::OnClickedToClose() {
    if (IsWorking(_state)) TryBeginClose();
}

BackHandleResult PopupControllerCore::OnBackButtonPressed() {
    if (!_popupService || !_popupService->IsActivePeek(*this)) return BackHandleResult::Skipped;
    // Before it stands there is nothing to go back from: the second of two quick presses was not meant for
    // it.
    if (IsWorking(_state) && !_debounce) OnBackPressedInternal();
    return BackHandleResult::Handled;
}

void PopupControllerCore::TrySubscribeBackButtonPressed() {
    auto* back = GetService<BackHandleService>();
    if (back && Options().AllowedClosingByHotkey) back->Register(*this, BackHandlePriority::Popup);
}

void PopupControllerCore::PreLoadAssets(Done callback) {
    SetPopupState(PopupState::StartedLoadingAssets);
    OnPreLoadAssets(std::move(callback));
}

Result PopupControllerCore::LoadedAssets(SceneObject& object, SortingLayer layer, int sortingOrder) {
    BasePopupView* view = object.Get<BasePopupView>();
    if (!view || !IsMyView(*view)) {
        object.Destroy();
        return Result::Failure("the view of " + ClassName(*this) + " is of another kind");
    }
    StartMusic(view->Music().empty() ? Options().PopupMusic : view->Music());
    view->SetOnPopupClosed([this, id = Id()] { _popupService->Close(id); });
    Canvas* canvas = object.Get<Canvas>();
    if (!canvas) canvas = &object.Add<Canvas>();
    canvas->SetSorting(layer, sortingOrder);
    if (Options().CreateBlocker) {
        _uiBlockerController = UiBlockerController::CreateUiBlocker(*Factory(), layer, sortingOrder,
                                                                    Options().IsBlockerTransparent);
        if (_uiBlockerController && view->IsMenu()) _uiBlockerController->View()->StandBelowMenu();
        if (_uiBlockerController && Options().CloseOnBlockerClick) {
            // The second of two quick taps on the button that opens the popup lands beside it, and must not
            // close it.
            _blockerClicks = _uiBlockerController->View()->_closeButton->AddListener([this] {
                if (_state == PopupState::Shown && !_debounce) OnClickedToClose();
            });
        }
    }
    Adopt(*view, true);
    NameObjects();
    if (view->_closeButton) Listen(view->_closeButton, [view] { view->Close(); });
    if (Options().HideViewMode == HideViewBeforeLoadCompletedMode::Enabled) object.SetActive(false);
    return {};
}

/// Names them so that whoever looks at the scene knows which belongs to which.
void PopupControllerCore::NameObjects() {
    SceneObject& popup = PopupView()->Object();
    if (_uiBlockerController) {
        SceneObject& blocker = _uiBlockerController->View()->Object();
        blocker.SetName("#PopupBlocker " + std::to_string(Id()) + "  " + ViewNameOf(blocker) + "  of  " +
                        ViewNameOf(popup));
    }
    popup.SetName(PopupNameOf(Id(), popup));
}

void PopupControllerCore::LoadAssetsFinished() {
    if (_intention == PopupIntention::None) _intention = PopupIntention::Show;
    if (Options().HideViewMode == HideViewBeforeLoadCompletedMode::Enabled)
        GetBaseView()->Object().SetActive(true);
    SetPopupState(PopupState::FinishedLoadingAssets);
}

void PopupControllerCore::StartMusic(const std::string& clip) {
    auto* sound = clip.empty() ? nullptr : GetService<SoundService>();
    if (!sound) return;
    _hasStartedPopupMusic = true;
    _previousMusicClip = sound->WantedMusicClip();
    sound->LoadAndPlayMusic(clip);
}

void PopupControllerCore::PreClose() {
    OnPreClose();
    if (_hasStartedPopupMusic) {
        if (auto* sound = GetService<SoundService>())
            _previousMusicClip.empty() ? sound->StopMusic() : sound->LoadAndPlayMusic(_previousMusicClip);
    }
    _popupService->EmitAnalytics(*this, EventCategory::completed, EventName::popup_closed);
    _blockerClicks.End();
    if (_uiBlockerController) _popupService->EndBlocker(std::exchange(_uiBlockerController, nullptr));
    _updates.End();
    if (auto* back = GetService<BackHandleService>()) back->Unregister(*this);
    SetPopupState(PopupState::Closed);
    OnStateChange.Clear();
    OnClose.Clear();
    if (const auto closed = std::exchange(Closed, {})) closed();
}

}  // namespace vantrel
