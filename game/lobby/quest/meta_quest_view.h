#pragma once

#include "engine/ui/image.h"
#include "framework/controllers/sub_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/timer_text_mesh.h"
#include "game/goods/rewards/icon_flight.h"
#include "game/goods/rewards/package_view_v2.h"

namespace vantrel {

class MetaQuestFeature;

/// The lobby's panel for the water-tile quest: how far it is, how long it lasts, and what it brings.
class MetaQuestView : public BaseView {
public:
    Ref<ExtendedButton> _button;
    Ref<Image> _chestIcon;
    Ref<PackageViewV2> _packageView;  ///< in its place for a reward without a chest
    Ref<Image> _progressBar;
    Ref<Label> _progressText;
    Ref<TimerTextMesh> _timerUi;
    Ref<SceneObject> _waterDrop;  ///< where the tiles fly to, and what they look like on their way
    IconFlight _flight;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(MetaQuestView, (BaseView),
                         (_button, _chestIcon, _packageView, _progressBar, _progressText, _timerUi,
                          _waterDrop, _flight),
                         (), ())
};

class MetaQuestViewController : public SubController<MetaQuestView> {
protected:
    void OnViewLoaded() override;
    void OnChildrenDisposed() override;

private:
    bool IsInLobby() const;
    void Refresh();
    void ShowReward(const Items& reward);
    void ShowProgress(int collected);
    void ShowCollectedWtAnimation(std::function<void()> onComplete);
    void ShowHint();

    MetaQuestFeature* _questFeature = nullptr;
    int _tilesNeeded = 0;  ///< by the quest that is shown
};

}  // namespace vantrel
