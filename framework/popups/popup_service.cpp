#include "framework/popups/popup_service.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/controllers/controller_factory.h"
#include "framework/controllers/loading_screen.h"
#include "framework/core/class_name.h"
#include "framework/core/debugger.h"
#include "framework/core/enum_names.h"
#include "framework/flow/operations_queue.h"
#include "framework/overlays/ui_blocker.h"
#include "framework/popups/popup_controller.h"

namespace vantrel {

PopupService::PopupService() = default;
PopupService::~PopupService() = default;

void PopupService::Initialize() { _isLogicallyBlocked = true; }  // until the first state stands

void PopupService::InitializeLoadingScreen() {
    if (auto* screens = GetService<LoadingScreenService>())
        _loadingScreen = screens->CreateLoadingScreen(/*dontDestroyOnLoad=*/true);
}

void PopupService::InjectDependencies(PopupControllerCore& controller) const {
    if (auto* factory = GetService<ControllerFactory>()) controller.InjectDependencies(*factory);
}

void PopupService::Show(std::shared_ptr<PopupControllerCore> controller, PopupDisplayMode mode,
                        Done onComplete, std::shared_ptr<const PopupOptions> customOptions) {
    const std::string name = ClassName(*controller);
    if (controller->State() != PopupState::None) {
        Debugger::Log("[Service][Popup] Popup already added or shown",
                      "Controller: " + name + ", state: " + std::string(EnumName(controller->State())));
        return Report(onComplete, Result::Failure(""));
    }
    auto* factory = GetService<ControllerFactory>();
    const Input* input = factory ? factory->GetScene().Engine().input : nullptr;
    const int click = input ? input->Click() : 0;
    if (const ShowRequestPtr same = FindSame(*controller, click)) {
        same->AddOnCompleteClose([controller, &shown = *same->Controller](const Result&) {
            if (controller->Seen && shown.ShownTimes() > 0) controller->Seen();
            if (controller->Closed) controller->Closed();
        });
        return Report(onComplete, Result::Failure("the popup is queued or open already"));
    }
    if (!customOptions) customOptions = OptionsLibrary.GetPopupSettings(controller->ViewType());
    Debugger::Assert("duplicates of states", !customOptions->HasDuplicates(), name);
    controller->InitByService(customOptions, *this);
    if (!TakesRequests()) {
        Debugger::Log("[Service][Popup] Popup service is blocked", "Controller: " + name);
        Report(onComplete, Result::Failure(""));
        return ForceClose(controller, nullptr, false);
    }
    const bool isAllowedNow = customOptions->IsAllowedOnState(_state.StateId);
    if (isAllowedNow) {
        Debugger::Log("[Service][Popup] Popup moved to detention stack", "Controller: " + name);
    } else {
        Debugger::Log("[Service][Popup] Popup can't be shown on current state",
                      "Controller: " + name + ", CurrentState: " + std::to_string(_state.StateId) +
                          ", Popup allowed states : " + customOptions->DescribeAllowedStates());
        mode = PopupDisplayMode::Regular;
    }
    const bool isNext = mode != PopupDisplayMode::Regular || (isAllowedNow && _isFollowing);
    const int priority = isNext ? ++_currentTopPriority : customOptions->Priority;
    const auto request = std::make_shared<ShowRequest>(mode, priority, --_currentSecondaryShowOrderPriority,
                                                       controller, std::move(onComplete), click);
    request->StateChanges =
        controller->OnStateChange.Add([this](PopupControllerCore& popup) { PopupStateChanged(popup); });
    request->IsFollowing = isAllowedNow && _isFollowing;
    (isAllowedNow ? _detentionStack : _otherStateStack).Push(request);
    if (isAllowedNow) TryShowAvailable();
}

void PopupService::TryShowAvailable() {
    if (!IsNonBlocked()) return LeaveStage();
    if (!_detentionCandidateToShow)
        _detentionCandidateToShow = TryFetchDetentionCandidate(_activeStack, _detentionStack);
    if (!_detentionCandidateToShow) LeaveStage();
    if (_detentionCandidateToShow && !HasTurn()) return;
    if (_detentionCandidateToShow) return TryPrepareCandidate();
    if (const ShowRequestPtr top = _activeStack.Peek();
        top && top->Controller->Intention() == PopupIntention::Show) {
        top->Controller->TryShow();
    }
}

/// Whether it is our turn. Otherwise we are called when it comes.
bool PopupService::HasTurn() {
    if (_turn.IsOn()) return true;
    _turn.Ask(Services()->Find<StageService>(), StageRole::Popup, [this] { TryShowAvailable(); });
    return false;
}

void PopupService::LeaveStage() {
    const auto waiting = _detentionStack.FromTop();
    const bool goesOn =
        IsNonBlocked() && std::ranges::any_of(waiting, [](const auto& next) { return next->IsFollowing; });
    if (_activeStack.Empty() && !goesOn) _turn.End();
}

void PopupService::TryPrepareCandidate() {
    const ShowRequestPtr request = _detentionCandidateToShow;
    // Preparing the popup below may call this function again, which then shows the candidate.
    if (!TryPrepareActivePeekForCandidate(_activeStack, *request) || _detentionCandidateToShow != request)
        return;
    _detentionCandidateToShow = nullptr;
    int order = Config().BaseSortingOffset;
    for (const ShowRequestPtr& active : _activeStack.FromTop()) {
        BasePopupView* view = active->Controller->PopupView();
        if (view) order = std::max(order, view->Object().Get<Canvas>()->Order());
    }
    _activeStack.Push(request);
    _detentionStack.Remove(request->Controller->Id());
    if (_loadingScreen) _loadingScreen->ShowLoadingScreen();
    request->Controller->TrySubscribeBackButtonPressed();
    CreatePopupAsset(request, order + Config().DeltaSortingOffset);
}

void PopupService::CreatePopupAsset(const ShowRequestPtr& request, int sortingOrder) {
    const auto controller = request->Controller;
    const auto reportFailure = [this, controller](const char* message) {
        EmitAnalytics(*controller, EventCategory::failed, EventName::popup_loaded,
                      {{"message", Value(std::string(message))}});
    };
    const SortingLayer layer =
        controller->Options().OverrideSortingLayerName.value_or(Config().DefaultSortingLayerName);
    // A popup that was closed in the meantime needs nothing any more.
    const auto isClosed = [controller] { return controller->State() == PopupState::Closed; };
    const auto step = [reportFailure](const Done& done, const char* message) {
        return [done, message, reportFailure](const Result& result) {
            if (result.Failed()) reportFailure(message);
            Report(done, result);
        };
    };
    OperationsQueue::Create()
        ->Then("popup: before loading",
               [=, this](Done done) {
                   EmitAnalytics(*controller, EventCategory::intent, EventName::popup_loaded);
                   controller->PreLoadAssets(step(done, "Preloading assets failed!"));
               })
        ->Then("popup: load",
               [=, this](Done done) {
                   const auto end = step(done, "Failed to load a popup asset!");
                   auto* assets = GetService<AssetBundlesService>();
                   if (!assets || isClosed()) return end(Result::Failure("closed while loading"));
                   assets->LoadView(
                       controller->AssetName(), controller->DefaultAssetName, nullptr,
                       [=](const ResultOf<SceneObject*>& result) {
                           if (result.Failed()) return end(result);
                           if (!isClosed())
                               return end(controller->LoadedAssets(*result.Data, layer, sortingOrder));
                           result.Data->Destroy();
                           end(Result::Failure("closed while loading"));
                       });
               })
        ->Then("popup: after loading",
               [=](Done done) { controller->PostLoadAssets(step(done, "Postloading assets failed!")); })
        ->Then("popup: finish",
               [=, this](Done done) {
                   if (!isClosed()) controller->LoadAssetsFinished();
                   EmitAnalytics(*controller, EventCategory::completed, EventName::popup_loaded);
                   Report(done, Result());
               })
        ->Finally([=, this](const Result& result) {
            if (request->HasClosed()) return;
            request->OnShowComplete(result);
            if (result.Success()) return;
            Debugger::LogError("[Service][Popup] CreatePopupAsset failed",
                               ClassName(*controller) + ": " + result.ToString());
            ExecuteClose(request, false);
            AfterStateChange();
        })
        ->Run("Create popup asset");
}

void PopupService::PopupStateChanged(PopupControllerCore& controller) {
    if (const PopupState state = controller.State(); IsLoading(state) || IsWorking(state))
        Debugger::Log("[Service][Popup] Popup State changed to " + std::string(EnumName(state)));
    CloseIfReady(controller, false);
    if (controller.State() == PopupState::FinishedLoadingAssets) {
        controller.TryShow();
        OnPopupShown.Raise(controller);
    }
    AfterStateChange();
}

void PopupService::AfterStateChange() {
    CheckCloseAll();
    ShowAvailableOrReportNoMore();
    if (IsLoadingAnyPopup()) return;
    if (_loadingScreen) _loadingScreen->HideLoadingScreen(false);
    EndKeptShade();
}

bool PopupService::StaysDarkAfter(const PopupControllerCore& leaving) const {
    // Its `Closed` callback may show the next popup, even if popups are blocked until then.
    if (leaving.Closed) return TakesRequests();
    if (!IsNonBlocked()) return false;
    const auto darkens = [](const ShowRequestPtr& request) {
        const PopupControllerCore& popup = *request->Controller;
        return popup.Intention() != PopupIntention::Close && popup.DarkensScreen();
    };
    if (_detentionCandidateToShow) return darkens(_detentionCandidateToShow);
    ShowRequestPtr below;  // the topmost of the others that stay
    for (const ShowRequestPtr& other : _activeStack.FromTop()) {
        if (!below && other->Controller.get() != &leaving &&
            other->Controller->Intention() != PopupIntention::Close)
            below = other;
    }
    if (below && below->Controller->Intention() == PopupIntention::Hide)
        return darkens(below);  // it comes back
    return std::ranges::any_of(_detentionStack.FromTop(), [&](const ShowRequestPtr& next) {
        return (!below || next->DisplayMode != PopupDisplayMode::Regular) && darkens(next);
    });
}

static void End(const std::shared_ptr<UiBlockerController>& blocker) {
    if (!blocker) return;
    blocker->Dispose();
    blocker->DeleteAfterFrame(blocker);
}

void PopupService::EndBlocker(const std::shared_ptr<UiBlockerController>& blocker) {
    const UiBlockerView* view = blocker->View();
    const bool isKept = view && view->IsKeptForNext() && !IsDisposed();
    End(isKept ? std::exchange(_keptShade, blocker) : blocker);
}

/// Ends the shade that was kept for the next popup, once that has taken it over or none has come.
void PopupService::EndKeptShade() {
    UiBlockerView* view = _keptShade ? _keptShade->View() : nullptr;
    if (!view || !view->IsActive() || IsDisposed()) return End(std::exchange(_keptShade, nullptr));
    if (!view->IsKeptForNext()) return;
    // It fades out now and is ended by a later call. Touches go through it already.
    view->_canvasGroup->SetBlocksTouches(false);
    view->SetShade(false);
}

void PopupService::ShowAvailableOrReportNoMore() {
    RemoveClosed();
    if (!_activeStack.Empty() || !_detentionStack.Empty()) return TryShowAvailable();
    if (!IsInitialized() || IsDisposed()) return;
    const auto& states = Config().StateIdAllowToEmitStatePopupCompleted;
    if (Contains(states, _state.StateId) &&
        !(_hasEmittedEventPopupStatesCompleted && Config().EmitStatePopupsCompletedOncePerSession)) {
        _hasEmittedEventPopupStatesCompleted = true;
        if (auto* analytics = Services()->Find<IAnalyticsService>()) {
            analytics->Emit(EventName::state_popups_completed, EventCategory::completed);
        }
    }
    OnNoMorePopupsToShow.Raise();
}

void PopupService::OnStateChange() {
    RemoveClosed();
    for (const ShowRequestPtr& request : _otherStateStack.FromTop()) {
        if (!request->Controller->Options().IsAllowedOnState(_state.StateId)) continue;
        _otherStateStack.Remove(request->Controller->Id());
        _detentionStack.Push(request);
    }
    ChangeBlockState(_state.IsBlockingPopups);
    CheckCloseAll();
    ShowAvailableOrReportNoMore();
}

void PopupService::ChangeBlockState(bool isLogicallyBlocked) {
    _isLogicallyBlocked = isLogicallyBlocked;
    if (IsNonBlocked() && _state.TriggerPopupsAutomatically) TryShowAvailable();
}

void PopupService::Close(int id, PopupCloseCommand closeCommand, bool closeBeforeShowLegal, Done onComplete) {
    const ShowRequestPtr request = Find(id);
    if (!request)
        Debugger::Log("[Service][Popup] Failed to close, request is null",
                      "Id: " + std::to_string(id) +
                          ", CloseCommand: " + std::to_string(static_cast<int>(closeCommand)));
    // One that is hidden or has yet to come goes at once, and tells nobody of another state.
    const bool goesUnseen = request && IsReadyToClose(request->Controller->State());
    BeginCloseOrMove(request, closeCommand, closeBeforeShowLegal, std::move(onComplete));
    if (goesUnseen && request->HasClosed()) AfterStateChange();
}

void PopupService::CloseCurrent(PopupCloseCommand closeCommand, Done onComplete) {
    Close(GetTopActivePopupId(), closeCommand, false, std::move(onComplete));
}

void PopupService::BeginCloseOrMove(const ShowRequestPtr& request, PopupCloseCommand command,
                                    bool closeBeforeShowLegal, Done onClosed) {
    if (!request || request->HasClosed()) return Report(onClosed, Result());
    PopupControllerCore& controller = *request->Controller;
    const bool isWaiting = _detentionStack.Get(controller.Id()) != nullptr;
    const bool isKept = _otherStateStack.Get(controller.Id()) != nullptr;
    if ((isWaiting && command == PopupCloseCommand::CloseIfActive &&
         controller.Options().CloseReaction != PopupCloseReaction::ForceCloseWhenMyState) ||
        (isKept && command != PopupCloseCommand::Close)) {
        _detentionStack.Remove(controller.Id());
        if (!isKept) _otherStateStack.Push(request);
        if (_detentionCandidateToShow == request) {
            _detentionCandidateToShow = nullptr;
            WakeTop();  // it was making room
        }
        return Report(onClosed,
                      Result::Failure("skipped to close due to PopupCloseCommand & PopupCloseReaction"));
    }
    if (onClosed) request->AddOnCompleteClose(std::move(onClosed));
    controller.TryBeginClose();
    CloseIfReady(controller, closeBeforeShowLegal);
}

void PopupService::CloseIfReady(PopupControllerCore& controller, bool closeBeforeShowLegal) {
    if (controller.Intention() != PopupIntention::Close || !IsReadyToClose(controller.State())) return;
    const ShowRequestPtr request = Find(controller.Id());
    if (!request) return;
    // A popup that lies below others waits until it is on top.
    if (_activeStack.Get(controller.Id()) && _activeStack.Peek() != request) return;
    ExecuteClose(request, closeBeforeShowLegal);
}

void PopupService::ExecuteClose(const ShowRequestPtr& request, bool closeBeforeShowLegal) {
    if (request->HasClosed()) return;
    ForceClose(request->Controller, request, closeBeforeShowLegal);
    WakeTop();
}

void PopupService::WakeTop() {
    const ShowRequestPtr top = _activeStack.Peek();
    if (!top) return;
    if (top->Controller->Intention() == PopupIntention::Hide)
        top->Controller->TryShow();
    else
        CloseIfReady(*top->Controller, false);
}

void PopupService::ForceClose(const std::shared_ptr<PopupControllerCore>& controller,
                              const ShowRequestPtr& request, bool closeBeforeShowLegal) {
    if (request) request->StateChanges.End();
    if (controller->State() != PopupState::Closed) {
        const bool wasFollowing = std::exchange(_isFollowing, true);
        controller->PreClose();
        _isFollowing = wasFollowing;
    }
    if (_detentionCandidateToShow == request) _detentionCandidateToShow = nullptr;
    if (request && !request->HasShown() && !closeBeforeShowLegal)
        Debugger::Log(
            "[Service][Popup] Forced to close before show",
            "Controller: " + ClassName(*controller) + ", Popup options: " + controller->Options().ToString());
    if (request) request->OnCloseComplete(closeBeforeShowLegal);
    RemoveClosed();
    OnPopupClosed.Raise(*controller);
    controller->Dispose();
    controller->DeleteAfterFrame(controller);
}

void PopupService::CloseAllPopups(PopupCloseCommand closeCommand, Done onComplete) {
    _closeAllCommand = closeCommand;
    if (onComplete) _onCloseAllComplete.push_back(std::move(onComplete));
    if (std::exchange(_isClosingAll, true)) return;
    CheckCloseAll();
}

bool PopupService::IsCloseAllCompleted() const {
    const auto isDone = [](const ShowRequestStack& stack) {
        const auto requests = stack.FromTop();
        return std::ranges::all_of(requests, [](const auto& request) { return request->HasClosed(); });
    };
    return isDone(_activeStack) &&
           (_closeAllCommand == PopupCloseCommand::CloseIfActive || isDone(_detentionStack)) &&
           (_closeAllCommand != PopupCloseCommand::Close || isDone(_otherStateStack));
}

void PopupService::CheckCloseAll() {
    if (!_isClosingAll) return;
    for (ShowRequestStack* stack : {&_otherStateStack, &_detentionStack}) {
        for (const ShowRequestPtr& request : stack->FromTop())
            BeginCloseOrMove(request, _closeAllCommand, false, {});
    }
    // The next one follows when this one has closed.
    if (const ShowRequestPtr top = _activeStack.Peek()) BeginCloseOrMove(top, _closeAllCommand, false, {});
    if (!_isClosingAll || !IsCloseAllCompleted()) return;
    RemoveClosed();
    _isClosingAll = false;
    for (const Done& callback : std::exchange(_onCloseAllComplete, {})) Report(callback, Result());
}

ShowRequestPtr PopupService::Find(int id) const {
    for (const ShowRequestStack* stack : {&_otherStateStack, &_detentionStack, &_activeStack}) {
        if (ShowRequestPtr request = stack->Get(id)) return request;
    }
    return nullptr;
}

/// Whether this popup has been asked for already. One that is closing does not count: it is then wanted once
/// more.
static bool IsSameWish(const ShowRequest& request, const PopupControllerCore& popup, int click) {
    const PopupControllerCore& other = *request.Controller;
    if (request.HasClosed() || other.Intention() == PopupIntention::Close || typeid(other) != typeid(popup) ||
        other.AssetName() != popup.AssetName())
        return false;
    const bool isSecondTap = click != 0 && request.Click != 0 && request.Click != click;
    return popup.ComesOnce || (isSecondTap && other.State() < PopupState::Shown);
}

ShowRequestPtr PopupService::FindSame(const PopupControllerCore& popup, int click) const {
    for (const ShowRequestStack* stack : {&_otherStateStack, &_detentionStack, &_activeStack}) {
        for (const ShowRequestPtr& request : stack->FromTop()) {
            if (IsSameWish(*request, popup, click)) return request;
        }
    }
    return nullptr;
}

void PopupService::RemoveClosed() {
    for (ShowRequestStack* stack : {&_otherStateStack, &_activeStack, &_detentionStack})
        stack->RemoveClosed();
    if (_turn.IsOn()) LeaveStage();  // a turn that has yet to come is for those that still wait
}

bool PopupService::IsActiveAnyPopup() const {
    const auto active = _activeStack.FromTop();
    return std::ranges::any_of(active, [](const auto& request) {
        const PopupState state = request->Controller->State();
        return IsLoading(state) || IsWorking(state);
    });
}

bool PopupService::IsLoadingAnyPopup() const {
    const auto active = _activeStack.FromTop();
    return std::ranges::any_of(active,
                               [](const auto& request) { return IsLoading(request->Controller->State()); });
}

int PopupService::GetTopActivePopupId() const {
    const ShowRequestPtr top = _activeStack.Peek();
    return top && !top->HasClosed() ? top->Controller->Id() : -1;
}

bool PopupService::IsActivePeek(const PopupControllerCore& controller) const {
    const ShowRequestPtr top = _activeStack.Peek();
    return top && top->Controller.get() == &controller;
}

void PopupService::EmitAnalytics(PopupControllerCore& controller, EventCategory category, EventName name,
                                 Value::Map properties) {
    auto* analytics = Services() && !IsDisposed() ? Services()->Find<IAnalyticsService>() : nullptr;
    if (!analytics) return;
    properties.emplace_back("name", Value(controller.AssetName()));
    properties.emplace_back("type", Value(controller.TypeName()));
    analytics->Emit(name, category, std::move(properties));
}

void PopupService::Dispose() {
    BaseService::Dispose();
    EndKeptShade();
    if (_loadingScreen) std::exchange(_loadingScreen, nullptr)->HideLoadingScreen(true);
    for (const ShowRequestStack* stack : {&_otherStateStack, &_detentionStack, &_activeStack}) {
        for (const ShowRequestPtr& request : stack->FromTop()) {
            // The game ends, so nothing may follow these popups.
            request->Controller->Closed = {};
            request->ForgetCallbacks();
            ForceClose(request->Controller, request, false);
        }
    }
}

}  // namespace vantrel
