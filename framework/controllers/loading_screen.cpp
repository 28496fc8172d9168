/*
 * Fades a loading screen in and out through the alpha of its canvas group. The service makes the
 * view first and then a controller over it, whose `_isShowing` flag pairs the calls: a second
 * show, or a hide without a show, starts no fade. The transition drives the same view directly,
 * without a controller.
 */
#include "framework/controllers/loading_screen.h"

#include "engine/animation/tweens.h"

namespace vantrel {

void LoadingScreenView::Show(bool showBlockerBg, bool showLoadingImg, std::function<void()> onCancelButton) {
    vantrel::Tweens& tweens = *Engine().tweens;
    // A fade-out that is still running would otherwise switch the object off after it has been
    // shown again.
    _tweens.KillAllTweens();
    Object().SetActive(true);
    _cancel->Object().SetActive(static_cast<bool>(onCancelButton));
    if (onCancelButton) _cancelClicks = _cancel->AddListener(std::move(onCancelButton));
    _canvasGroup->SetAlpha(0);
    // Touches are blocked from the start, although the picture appears only after the delay: with
    // the usual values it is opaque after 1 + 0.3 seconds.
    _canvasGroup->SetBlocksTouches(true);
    _tweens.Register(tweens.Fade(*_canvasGroup, 1, _animationDuration)->SetDelay(_showDelay));
    _blockerImage->SetColor(showBlockerBg ? _blockerColor : _emptyBlockerColor);
    _loadingImg->SetActive(showLoadingImg);
    if (showLoadingImg) {
        _tweens.Register(
            tweens.RotateBy(*_loadingImg, -360, _rotatingSpeed)->SetEase(Ease::Linear)->SetLoops(-1));
    }
}

void LoadingScreenView::Hide(std::function<void()> onHidden) {
    // Ended before the fade, so that a click on the vanishing button no longer reaches the
    // callback.
    _cancelClicks.End();
    _tweens.KillAllTweens();
    _canvasGroup->SetBlocksTouches(false);
    const auto end = [this, onHidden = std::move(onHidden)] {
        Object().SetActive(false);
        if (onHidden) onHidden();
    };
    // In this case `onHidden` runs before `Hide` returns, so callers must not count on a later
    // frame.
    if (_canvasGroup->Alpha() == 0) return end();  // the wait was so short that nobody has seen it
    _tweens.Register(Engine().tweens->Fade(*_canvasGroup, 0, _animationDuration)->OnComplete(end));
}

void LoadingScreenTransition::In(std::function<void()> onCompleted) {
    Object().Get<LoadingScreenView>()->Show(true, true, {});
    Call(onCompleted);
}

void LoadingScreenTransition::Out(std::function<void()> onCompleted) {
    Object().Get<LoadingScreenView>()->Hide(std::move(onCompleted));
}

void LoadingScreenController::ShowLoadingScreen(bool showBlockerBg, bool showLoadingImg,
                                                std::function<void()> onCancelLoading) {
    if (_isShowing || !View()) return;
    _isShowing = true;
    View()->Show(showBlockerBg, showLoadingImg, std::move(onCancelLoading));
}

void LoadingScreenController::HideLoadingScreen(bool destroyAfter) {
    const bool wasShowing = std::exchange(_isShowing, false);
    if (wasShowing && View()) {
        // Captures the view and not the controller, which is disposed below and may be gone before
        // the fade ends.
        View()->Hide([view = View(), destroyAfter] {
            if (destroyAfter) view->DestroyView();
        });
    }
    if (!destroyAfter) return;
    // Has to be set before `Dispose`, where `OnChildrenDisposed` reads it. A view that is fading
    // destroys itself at the end of the fade, and one that was not showing is destroyed right
    // there.
    _fadesByItself = wasShowing;
    Dispose();
}

std::shared_ptr<LoadingScreenController> LoadingScreenService::CreateLoadingScreen(bool dontDestroyOnLoad) {
    auto* factory = GetService<ControllerFactory>();
    auto* view = factory ? factory->CreateView<LoadingScreenView>(Config().LoadingScreen) : nullptr;
    if (!view) return nullptr;
    if (dontDestroyOnLoad) view->Object().KeepAcrossScenes();
    auto controller = factory->Create<LoadingScreenController>();
    controller->Initialize(*view, false);
    return controller;
}

}  // namespace vantrel
