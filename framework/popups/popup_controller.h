#pragma once

#include "engine/input/input.h"
#include "framework/controllers/base_view_controller.h"
#include "framework/platform/back_handle_service.h"
#include "framework/popups/named_view.h"
#include "framework/popups/popup_options.h"
#include "framework/popups/popup_state.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

class PopupService;
class Tween;
class UiBlockerController;

/// The view of a popup. Its file has a canvas and a transition on the same object.
class BasePopupView : public BaseView {
public:
    /// The button that closes the popup, and perhaps does more. The cross of the common frame needs no such
    /// field.
    Ref<ExtendedButton> _closeButton;

    const std::string& Music() const { return PopupMusic; }
    float DeafTime() const { return _deafTime; }
    bool IsMenu() const { return _isMenu; }
    void SetOnPopupClosed(std::function<void()> callback) { _closePopup = std::move(callback); }
    void Close() {
        if (const auto callback = std::exchange(_closePopup, {})) callback();
    }

private:
    std::string PopupMusic;
    /// How long it takes no touches when it comes, in seconds, as a debounce: the finger may still be busy
    /// with what was there before.
    float _deafTime = Input::DebounceTime;
    bool _isMenu = false;  ///< small, with nothing to read that a popup over it would have to hide
    std::function<void()> _closePopup;

public:
    static constexpr FieldNote fieldNotes[] = {{"_closeButton", MayBeUnset}};

private:
    BOOST_DESCRIBE_CLASS(BasePopupView, (BaseView), (_closeButton), (), (PopupMusic, _deafTime, _isMenu))
};

/// What all popups have in common; see `BasePopupController`.
///
/// It does not close itself: it asks to be closed, hides, and the popup service ends it.
class PopupControllerCore : public ViewControllerCore, public IBackHandleFeatureListener {
public:
    PopupControllerCore();
    ~PopupControllerCore() override;

    /// Raised after each change, and once at the end.
    Event<PopupControllerCore&> OnStateChange, OnClose;

    /// Calls back whoever has shown it, once it stands before the player's eyes. What comes only once is
    /// remembered here and not when it is asked for, since the player may leave before it has its turn.
    std::function<void()> Seen;

    /// Calls back whoever has shown it: last of all, however it was closed, but not when the game ends. That
    /// may show the next popup, so the light comes back only after it.
    std::function<void()> Closed;

    /// Whether one at a time is enough. For popups that show whatever waits, such as the next chest: while
    /// one is there, another has nothing to show.
    bool ComesOnce = false;

    /// The popup's number, which it gets when somebody first asks.
    int Id();
    PopupState State() const { return _state; }
    PopupIntention Intention() const { return _intention; }
    int ShownTimes() const { return _shownTimes; }
    BasePopupView* PopupView() const { return static_cast<BasePopupView*>(GetBaseView()); }
    const PopupOptions& Options() const { return *_popupOptions; }
    bool DarkensScreen() const { return Options().CreateBlocker && !Options().IsBlockerTransparent; }

    /// What the makers are told that it is: the name of its class, or of the class that it would have alone.
    std::string TypeName() const;

    /// The class of its view, by which it finds its options.
    virtual const std::type_info& ViewType() const = 0;

    BackHandleResult OnBackButtonPressed() override;

    // For the popup service:
    void InitByService(std::shared_ptr<const PopupOptions> options, PopupService& service);
    void TrySubscribeBackButtonPressed();
    void PreLoadAssets(Done callback);
    Result LoadedAssets(SceneObject& view, SortingLayer layer, int sortingOrder);
    void PostLoadAssets(Done callback) { OnPostLoadAssets(std::move(callback)); }
    void LoadAssetsFinished();
    void TryShow();
    void TryHide();
    void TryBeginClose();
    void PreClose();

protected:
    /// Does work that must be done before the view is loaded, and before it is shown. A failure closes the
    /// popup.
    virtual void OnPreLoadAssets(Done callback) { Report(callback, Result()); }
    virtual void OnPostLoadAssets(Done callback) { Report(callback, Result()); }
    virtual void OnPreClose() {}
    /// Does nothing here, since some popups are all said in their view.
    void OnViewLoaded() override {}
    virtual void OnBackPressedInternal() { OnClickedToClose(); }

    /// For a class that serves many popups.
    void Use(const NamedView& view);

    /// Begins to close the popup, as a tap beside it does.
    virtual void OnClickedToClose();

    /// Takes no touches for a moment. What the popup shows now is new, and a second quick tap was not meant
    /// for it.
    void Debounce();

    bool AllowInAndOutManyTimes() const override { return true; }
    void InitializeAutoInTransition() override {}

private:
    void SetPopupState(PopupState state);
    void TrySetIntention(PopupIntention intention);
    void TakeTouchesOrNot();
    void NameObjects();
    void CheckExecuteHideShow();
    void ExecuteShow();
    void ExecuteHide();
    void StartMusic(const std::string& clip);

    PopupService* _popupService = nullptr;
    std::shared_ptr<const PopupOptions> _popupOptions;
    PopupState _state = PopupState::None;
    PopupIntention _intention = PopupIntention::None;
    std::shared_ptr<UiBlockerController> _uiBlockerController;
    std::string _typeName;  ///< empty for that of its class
    int _id = -1, _shownTimes = 0;
    std::string _previousMusicClip;
    bool _hasStartedPopupMusic = false, _hasPopupStateChangedAndNeedUpdate = false;
    std::shared_ptr<Tween> _debounce;  ///< while it takes no touches yet
    Subscription _updates, _blockerClicks;
};

/// The behaviour of a popup, written as that of any view (see `BaseViewController`) and shown by the popup
/// service.
///
/// To add a popup:
/// 1. In the room that shows it, write its view and its controller, whose constructor sets
///    `DefaultAssetName` to the view's file.
/// 2. Draw it: content/views/WING/ROOM/NAME.json, which uses "Popup". Choose its `framePosition` so that
///    nothing that costs coins, a life or a video lies where the player has just tapped, or will tap next.
/// 3. Add the view's class in the room's room.cpp.
/// 4. Show it with `PopupService::ShowNew<YourController>(PopupDisplayMode::Regular)`.
template <class TView>
class BasePopupController : public OfView<PopupControllerCore, TView> {
public:
    const std::type_info& ViewType() const override { return typeid(TView); }
};

}  // namespace vantrel
