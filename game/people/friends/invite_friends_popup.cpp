#include "game/people/friends/invite_friends_popup.h"

#include <algorithm>

#include "framework/flow/timer_service.h"
#include "framework/overlays/tooltip_service.h"
#include "game/goods/rewards/currency_animation_effect_view.h"
#include "game/people/friends/invite_friends_feature.h"

namespace vantrel {

BaseController* InviteFriendsLobbyIcon::CreateController(BaseController& parent) {
    return &parent.CreateOver<IconOf<InviteFriendsFeature>>(*this);
}

void InviteFriendsPopupController::OnViewLoaded() {
    InviteFriendsPopup& view = *View();
    auto* friends = GetFeature<InviteFriendsFeature>();
    for (size_t i = 0; i < view._friendsList.size(); ++i) {
        InviteFriendListItem& item = *view._friendsList[i];
        item.Object().SetActive(i < friends->Rewards().size());
        if (i < friends->Rewards().size()) item._reward->Show(friends->Rewards()[i]);
        item._invited->SetActive(i < static_cast<size_t>(friends->Invitees()));
    }
    Listen(view._inviteButton, [friends] { friends->Invite(); });
    // Friends may have to be chosen first.
    Listen(friends->OnInvited, [this](bool isSent) {
        GetService<TooltipService>()->ShowTooltip(Localized(isSent ? "Sent" : "Copied"),
                                                  View()->_inviteButton->Object());
    });
    if (static_cast<size_t>(friends->Invitees()) >= friends->Rewards().size())
        view._text->Translate("All these gifts are yours. More friends are welcome at any time!");
    constexpr float GrantRewardsDelay = 0.5f;
    if (friends->PendingInvitesCount() == 0) return;
    EnableButtons(false);
    view._text->Translate("Somebody new has found the way into your garden, and brings you a gift!");
    GetService<TimerService>()->StartTimer(GrantRewardsDelay, WhileAlive([this] { GrantNext(); }));
}

void InviteFriendsPopupController::EnableButtons(bool areEnabled) {
    View()->_inviteButton->SetInteractable(areEnabled);
    View()->_closeButton->SetInteractable(areEnabled);
}

/// Rewards come from their own rows, or from the last one if the list has become shorter since.
void InviteFriendsPopupController::GrantNext() {
    auto* friends = GetFeature<InviteFriendsFeature>();
    const std::optional<Items> reward = friends->NextReward();
    EnableButtons(!reward);
    if (!reward) return;
    const auto& rows = View()->_friendsList;
    InviteFriendListItem& item = *rows[std::min(static_cast<size_t>(friends->Invitees()), rows.size() - 1)];
    item.Object().SetActive(true);
    item._reward->Show(*reward);
    item._invited->SetActive(true);
    CollectReward(
        *reward, *item._reward, [friends] { friends->GrantReward(); }, WhileAlive([this] { GrantNext(); }));
}

}  // namespace vantrel
