#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "game/goods/notices/pastime_icon.h"
#include "game/goods/rewards/package_view_v2.h"

namespace vantrel {

/// A row of the popup: what one more friend brings.
class InviteFriendListItem : public BaseView {
public:
    Ref<PackageViewV2> _reward;
    Ref<SceneObject> _invited;

    BOOST_DESCRIBE_CLASS(InviteFriendListItem, (BaseView), (_reward, _invited), (), ())
};

class InviteFriendsPopup : public BasePopupView {
public:
    std::vector<Ref<InviteFriendListItem>> _friendsList;
    Ref<ExtendedButton> _inviteButton;
    Ref<ExtendedText> _text;

    BOOST_DESCRIBE_CLASS(InviteFriendsPopup, (BasePopupView), (_friendsList, _inviteButton, _text), (), ())
};

/// Shows what friends bring, and hands over what has come since the last time.
class InviteFriendsPopupController : public BasePopupController<InviteFriendsPopup> {
public:
    InviteFriendsPopupController() {
        DefaultAssetName = "InviteFriendsPopup";
        ComesOnce = true;
    }

protected:
    void OnViewLoaded() override;

private:
    void EnableButtons(bool areEnabled);
    void GrantNext();
};

class InviteFriendsLobbyIcon : public PastimeIconView {
public:
    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(InviteFriendsLobbyIcon, (PastimeIconView), (), (), ())
};

}  // namespace vantrel
