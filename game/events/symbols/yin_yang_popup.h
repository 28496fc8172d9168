#pragma once

#include "engine/ui/image.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "framework/ui/timer_text_mesh.h"
#include "game/events/symbols/yin_yang_feature.h"
#include "game/goods/rewards/package_view_v2.h"

namespace vantrel {

class YinYangPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _infoButton, _playBtn;
    Ref<ExtendedText> _playText;
    Ref<TimerTextMesh> _timerText;
    Ref<SceneObject> _textGo;  ///< in place of the play button when all is done
    Ref<SceneObject> _symbol;
    Ref<Image> _progressBar;
    Ref<Label> _collectedTxt;
    Ref<PackageViewV2> _rewardView;
    float progressBarAnimTime = 1;

    void SetProgress(int collectedSymbols, int requiredSymbols);
    void SetButtonsActive(bool isActive);

    BOOST_DESCRIBE_CLASS(YinYangPopupView, (BasePopupView),
                         (_infoButton, _playBtn, _playText, _timerText, _textGo, _symbol, _progressBar,
                          _collectedTxt, _rewardView, progressBarAnimTime),
                         (), ())
};

/// Counts the symbols that wait into the milestones, and hands over what that earns.
class YinYangPopupController : public BasePopupController<YinYangPopupView> {
public:
    YinYangPopupController() { DefaultAssetName = "YinYangPopup"; }

protected:
    void OnViewLoaded() override;
    void OnInTransitionComplete() override { RunProgressAnimation(); }
    void OnClickedToClose() override;

private:
    void ShowMilestone();
    void RunProgressAnimation();
    void OnProgressAnimCompleted();

    YinYangFeature* _yinYangFeature = nullptr;
    bool _hasReward = false;
};

}  // namespace vantrel
