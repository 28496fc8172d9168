#pragma once

#include <memory>
#include <vector>

#include "framework/analytics/analytics_events.h"
#include "framework/core/base_service.h"
#include "framework/popups/popup_options.h"
#include "framework/popups/show_request.h"
#include "framework/stage/stage_service.h"

namespace vantrel {

class ControllerFactory;
class LoadingScreenController;
class UiBlockerController;

struct PopupServiceConfig : BaseCommonServiceConfig {
    SortingLayer DefaultSortingLayerName = SortingLayer::Popups;  ///< unless a popup's options name another
    int BaseSortingOffset = 1000, DeltaSortingOffset = 5;
    std::vector<int> StateIdAllowToEmitStatePopupCompleted;
    bool EmitStatePopupsCompletedOncePerSession = false;
};
BOOST_DESCRIBE_STRUCT(PopupServiceConfig, (BaseCommonServiceConfig),
                      (DefaultSortingLayerName, BaseSortingOffset, DeltaSortingOffset,
                       StateIdAllowToEmitStatePopupCompleted, EmitStatePopupsCompletedOncePerSession))

/// What the current application state asks of popups.
struct PopupRules {
    int StateId = -1;
    bool IsBlockingPopups = false;
    bool TriggerPopupsAutomatically = true;
};

/// Shows all popups, each in its turn.
///
/// A popup waits until its application state has come, until nobody blocks popups, until nothing else is on
/// the stage, and, unless it goes on top, until every other one has closed. The first lies at order 1005, one
/// over it at 1010, and so on.
class PopupService : public ConfiguredService<PopupServiceConfig> {
public:
    PopupService();
    ~PopupService() override;

    Event<> OnNoMorePopupsToShow;
    Event<PopupControllerCore&> OnPopupShown, OnPopupClosed;
    PopupOptionsLibrary OptionsLibrary;

    /// Shows a popup in its turn. Reports once the popup is loaded and begins to show, or a failure if that
    /// never happens.
    ///
    /// Two quick taps are one wish: the second one comes to nothing while the same popup (its class and its
    /// view) is still on its way. So does one that `ComesOnce` and is there. What was to follow it follows
    /// the other one.
    void Show(std::shared_ptr<PopupControllerCore> controller,
              PopupDisplayMode mode = PopupDisplayMode::Regular, Done onComplete = {},
              std::shared_ptr<const PopupOptions> customOptions = nullptr);
    /// The same with options of its own: Show(popup, mode, {.CreateBlocker = false}).
    void Show(std::shared_ptr<PopupControllerCore> controller, PopupDisplayMode mode, PopupOptions options,
              Done onComplete = {}) {
        Show(std::move(controller), mode, std::move(onComplete),
             std::make_shared<PopupOptions>(std::move(options)));
    }
    /// Makes a popup and shows it in its turn.
    template <class TController, class... Args>
    TController& ShowNew(PopupDisplayMode mode, Args&&... args) {
        return ShowMade(std::make_shared<TController>(std::forward<Args>(args)...), mode, nullptr);
    }
    /// The same: ShowNew<Note>(mode, {.CreateBlocker = false}, "Hello").
    template <class TController, class... Args>
    TController& ShowNew(PopupDisplayMode mode, PopupOptions options, Args&&... args) {
        return ShowMade(std::make_shared<TController>(std::forward<Args>(args)...), mode,
                        std::make_shared<PopupOptions>(std::move(options)));
    }

    /// Closes a popup, and reports once it is gone; unknown popups count as gone.
    void Close(int id, PopupCloseCommand closeCommand = PopupCloseCommand::Close,
               bool closeBeforeShowLegal = false, Done onComplete = {});
    void CloseCurrent(PopupCloseCommand closeCommand = PopupCloseCommand::Close, Done onComplete = {});
    /// Closes all popups. Until it reports, no other is accepted.
    void CloseAllPopups(PopupCloseCommand closeCommand, Done onComplete = {});

    /// Whether a popup is there, or has asked for its turn.
    bool IsOnStage() const { return _turn.IsAsked(); }
    bool IsActiveAnyPopup() const;
    bool IsLoadingAnyPopup() const;
    /// The number of the popup on top, -1 without one.
    int GetTopActivePopupId() const;
    bool IsActivePeek(const PopupControllerCore& controller) const;

    /// Blocks popups or lets them in again. While they are blocked, requests are taken but nothing comes up.
    void ChangeBlockState(bool isLogicallyBlocked);
    bool IsLogicallyBlocked() const { return _isLogicallyBlocked; }

    // For the application's states: which one is current, and that it stands.
    void SetCurrentState(PopupRules rules) { _state = rules; }
    void OnStateChange();

    void InitializeLoadingScreen();
    int GiveNextPopupId() { return ++_currentPopupId; }
    /// Whether another popup that darkens the screen follows as soon as this one has left.
    bool StaysDarkAfter(const PopupControllerCore& leaving) const;
    /// Ends what lay behind a popup that has gone, or keeps its shade for the next one.
    void EndBlocker(const std::shared_ptr<UiBlockerController>& blocker);
    void EmitAnalytics(PopupControllerCore& controller, EventCategory category, EventName name,
                       Value::Map properties = {});

    void Dispose() override;

protected:
    void Initialize() override;

private:
    /// Not while it closes them all, after its end, or when it is switched off.
    bool TakesRequests() const { return !_isClosingAll && IsInitialized() && !IsDisposed(); }
    bool IsNonBlocked() const { return !_isLogicallyBlocked && TakesRequests(); }
    void InjectDependencies(PopupControllerCore& controller) const;
    template <class TController>
    TController& ShowMade(std::shared_ptr<TController> controller, PopupDisplayMode mode,
                          std::shared_ptr<const PopupOptions> options) {
        InjectDependencies(*controller);
        TController& popup = *controller;
        Show(std::move(controller), mode, {}, std::move(options));
        return popup;
    }
    void TryShowAvailable();
    bool HasTurn();
    /// Lets others have their turn, unless the last popup leads to another one: that is an answer to a press.
    void LeaveStage();
    void TryPrepareCandidate();
    void CreatePopupAsset(const ShowRequestPtr& request, int sortingOrder);
    void PopupStateChanged(PopupControllerCore& controller);
    void AfterStateChange();
    void ShowAvailableOrReportNoMore();
    void EndKeptShade();
    void CheckCloseAll();
    bool IsCloseAllCompleted() const;
    void BeginCloseOrMove(const ShowRequestPtr& request, PopupCloseCommand command, bool closeBeforeShowLegal,
                          Done onClosed);
    void CloseIfReady(PopupControllerCore& controller, bool closeBeforeShowLegal);
    void ExecuteClose(const ShowRequestPtr& request, bool closeBeforeShowLegal);
    /// Lets the popup on top come back, or ends it, if it has waited for that.
    void WakeTop();
    void ForceClose(const std::shared_ptr<PopupControllerCore>& controller, const ShowRequestPtr& request,
                    bool closeBeforeShowLegal);
    ShowRequestPtr Find(int id) const;
    ShowRequestPtr FindSame(const PopupControllerCore& popup, int click) const;
    void RemoveClosed();

    PopupRules _state;
    ShowRequestStack _activeStack;             ///< taken out of the queue: loading, shown, hidden or closing
    ShowRequestStack _detentionStack;          ///< allowed in the current state, waiting for their turn
    ShowRequestStack _otherStateStack;         ///< waiting for another state
    ShowRequestPtr _detentionCandidateToShow;  ///< chosen; the popup below it has yet to make room
    StageTurn _turn;                           ///< while any is active
    std::shared_ptr<LoadingScreenController> _loadingScreen;
    std::shared_ptr<UiBlockerController> _keptShade;  ///< of a popup that has gone, for the next one
    bool _isLogicallyBlocked = false, _isClosingAll = false, _hasEmittedEventPopupStatesCompleted = false;
    PopupCloseCommand _closeAllCommand = PopupCloseCommand::CloseIfActive;
    std::vector<Done> _onCloseAllComplete;
    int _currentPopupId = 0;
    /// While a popup closes: what it leads to is asked for now, and comes before those that wait.
    bool _isFollowing = false;
    int _currentTopPriority = 131070;  ///< rises above every ordinary one
    int _currentSecondaryShowOrderPriority = 0x7ffffffe;
};

}  // namespace vantrel
