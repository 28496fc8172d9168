#pragma once

#include "engine/ui/image.h"
#include "framework/controllers/base_view_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/timer_text_label.h"
#include "game/goods/rewards/reward_cards_view.h"

namespace vantrel {

class MetaQuestFeature;

/// The lobby's panel for the water-tile quest: how far it is, how long it lasts, and the chest for it.
class MetaQuestView : public BaseView {
public:
    Ref<ExtendedButton> _button, _chestButton;
    Ref<Image> _progressBar;
    Ref<Label> _progressText;
    Ref<TimerTextLabel> _timerUi;
    Ref<SceneObject> _waterDrop;         ///< where the tiles fly to, and what they look like on their way
    Ref<SceneObject> _chestTooltipView;  ///< what is in the chest, for whoever touches it
    Ref<RewardCardsView> _packageView;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(MetaQuestView, (BaseView),
                         (_button, _chestButton, _progressBar, _progressText, _timerUi, _waterDrop,
                          _chestTooltipView, _packageView),
                         (), ())
};

class MetaQuestViewController : public BaseViewController<MetaQuestView> {
protected:
    void OnViewLoaded() override;
    void OnChildrenDisposed() override;
    void InitializeAutoInTransition() override {}

private:
    bool IsInLobby() const;
    void Refresh();
    void ShowProgress(int collected);
    void ShowCollectedWtAnimation(std::function<void()> onComplete);
    void ShowChestContents(bool isShown);
    void ShowHint();

    MetaQuestFeature* _questFeature = nullptr;
    int _tilesNeeded = 0;  ///< by the quest that is shown
};

}  // namespace vantrel
