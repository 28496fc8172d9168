#pragma once

#include <functional>
#include <string>

#include "engine/render/draw_groups.h"
#include "framework/platform/back_handle_service.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "framework/ui/progress_view.h"
#include "framework/ui/toggle_switch.h"

namespace vantrel {

/// The first thing that a player sees: a quote, and a bar that fills while the game gets ready.
class PreLoaderView : public BaseView, public IBackHandleFeatureListener {
public:
    Ref<ExtendedButton> _loginButton;
    Ref<SceneObject> _debugPanel, _developersTools, _envButtonsContainer;
    Ref<Label> _environmentText;
    Color _selectedEnvColor{0, 0, 1, 1}, _normalEnvColor{0, 0, 0, 1};
    Ref<ToggleSwitch> _skipLobbyPopupsToggle, _skipGameplayAnimationsToggle, _skipAdToggle, _activateFeatures;
    Ref<SceneObject> _loadingText;  ///< below the bar, as soon as the player's language is known

    void DisplayQuote(const std::string& key);
    /// Adds points, of which 100 fill the bar.
    void DisplayRelativeLoadingProgress(float progress);
    /// Takes another pre-loader's place in the middle of the start.
    void ContinueFrom(const PreLoaderView& other);
    /// Fills the bar, fades away, and calls back when it is gone.
    void Leave(std::function<void()> onGone);

    void OnStart() override;
    void OnDestroy() override;
    /// There is nothing to go back from yet, and what lies behind it would ask its question later.
    BackHandleResult OnBackButtonPressed() override { return BackHandleResult::Handled; }

private:
    TweenPtr FillBar();

    Ref<ExtendedText> _quoteText;
    Ref<CanvasGroup> _canvasGroup;
    Ref<Image> _progressBarFillImage;
    float _animationTime = 0.3f, _exitTransitionDuration = 0.3f;
    float _lastProgress = 0;

    BOOST_DESCRIBE_CLASS(PreLoaderView, (BaseView),
                         (_loginButton, _debugPanel, _developersTools, _envButtonsContainer, _environmentText,
                          _selectedEnvColor, _normalEnvColor, _skipLobbyPopupsToggle,
                          _skipGameplayAnimationsToggle, _skipAdToggle, _activateFeatures, _loadingText),
                         (),
                         (_quoteText, _canvasGroup, _progressBarFillImage, _animationTime,
                          _exitTransitionDuration))
};

}  // namespace vantrel
