#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/popups/popup_state.h"
#include "framework/ui/extended_button.h"
#include "game/goods/rewards/package_view_v2.h"
#include "game/ground/states/state_ids.h"

namespace vantrel {

/// Something to tell the player: a few words, perhaps a reward, and a button that leads on.
struct Notice {
    NamedView view;                  ///< how it looks
    StateId state = StateId::Lobby;  ///< where it may come up
    Items reward = {};               ///< flies to the player when the button is touched
    std::function<void()> pay = {};  ///< at that touch; none for a reward that is paid already
    /// What a bubble says below the button after that touch. Without a reward, the popup then stays.
    std::string answer = {};
    std::function<void()> onAccepted = {};  ///< after that touch, once the popup has gone
    std::function<void()> onClosed = {};    ///< the same, however it was closed
    /// Once it stands before the player's eyes; one that pays at that touch has been seen when it closes, or
    /// whoever ends the game before would lose the reward.
    std::function<void()> onSeen = {};
    PopupDisplayMode mode = PopupDisplayMode::Regular;
    /// By the back key, or by a tap beside it; never when something would be lost with it.
    bool isDismissible = true;
};

void ShowNotice(const ServiceResolver& services, Notice notice);

class NoticePopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _button;
    Ref<PackageViewV2> _rewards;
    Ref<SceneObject> _frame;  ///< lower when there is no reward to show

    static constexpr FieldNote fieldNotes[] = {{"_rewards", MayBeUnset}, {"_frame", MayBeUnset}};
    BOOST_DESCRIBE_CLASS(NoticePopupView, (BasePopupView), (_button, _rewards, _frame), (), ())
};

class NoticePopupController : public BasePopupController<NoticePopupView> {
public:
    explicit NoticePopupController(Notice notice);

protected:
    void OnViewLoaded() override;

private:
    void Accept();
    void Answer();
    void End() const;

    const Notice _notice;
    bool _isAccepted = false;
};

}  // namespace vantrel
