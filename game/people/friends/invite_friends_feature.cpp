#include "game/people/friends/invite_friends_feature.h"

#include <algorithm>

#include "engine/device/device.h"
#include "engine/scene/scene.h"
#include "engine/storage/preferences.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/config_resolver.h"
#include "framework/popups/popup_service.h"
#include "framework/social/facebook_service.h"
#include "framework/ui/localized_text.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/mailbox/mailbox_feature.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/states/state_ids.h"
#include "game/people/friends/invite_friends_popup.h"
#include "game/player/login/login_service.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

constexpr char InviteesCountKey[] = "invitees_count", GrantId[] = "invited_friend";

}  // namespace

void InviteFriendsFeature::Initialize() {
    _config = Configs()->GetConfigOrUsual<InviteFriendsFeatureConfig>();
    Listen(GetFeature<MailboxFeature>()->OnNewInvitee,
           [this](const InboxMessageData& letter) { HandleNewInvitee(letter); });
}

void InviteFriendsFeature::Invite() {
    const std::string invitation =
        Localized("Hey! Unlock amazing rewards in Vantrel's Tiles of Fortune! \n"
                  "Join me and let's play together. Download Vantrel now: \n{0} \nDon't miss out!",
                  {_config._inviteLink + GetService<LoginService>()->LoginData().userId});
    GetService<ControllerFactory>()->GetScene().Engine().device->SetClipboard(invitation);
    auto* facebook = Services()->Find<FacebookService>();
    if (!facebook || !facebook->IsLoggedIn()) return Shared("clipboard");
    facebook->FacebookGameRequest(invitation, "Vantrel",
                                  [this](const Result& result) { Shared("friends", result.Success()); });
}

void InviteFriendsFeature::Shared(const char* target, std::optional<bool> isSent) {
    const char* result = !isSent ? "Unknown" : *isSent ? "Shared" : "NotShared";
    TrackEvent(BIAnalyticsEvent::tiles_of_fortune_invite,
               {{"share_result", result}, {"share_target", target}});
    OnInvited.Raise(isSent.value_or(false));
}

void InviteFriendsFeature::HandleNewInvitee(const InboxMessageData& letter) {
    const auto number = static_cast<size_t>(Invitees() + PendingInvitesCount());
    auto* user = GetFeature<UserStateFeature>();
    user->SaveTogether([&] {
        if (number < Rewards().size()) {
            user->AddPendingGrant(GrantId, Rewards()[number]);
            ShowPopup();
        }
        OnNewInvitee.Raise();
        GetFeature<MailboxFeature>()->Dismiss(letter);
    });
}

int InviteFriendsFeature::Invitees() const { return _preferences.GetInt(InviteesCountKey); }

int InviteFriendsFeature::PendingInvitesCount() const {
    const auto& grants = GetFeature<UserStateFeature>()->UserStateData()->pendingGrants;
    return static_cast<int>(std::ranges::count(grants, GrantId, &PendingGrant::id));
}

std::optional<Items> InviteFriendsFeature::NextReward() const {
    const auto& grants = GetFeature<UserStateFeature>()->UserStateData()->pendingGrants;
    const auto next = std::ranges::find(grants, GrantId, &PendingGrant::id);
    return next == grants.end() ? std::nullopt : std::optional(next->items);
}

void InviteFriendsFeature::GrantReward() {
    auto* user = GetFeature<UserStateFeature>();
    user->SaveTogether([&] {
        const auto reward = user->TakePendingGrant(GrantId);
        if (!reward) return;
        // Saved together with the reward: the player's record lies in the same file.
        _preferences.SetInt(InviteesCountKey, Invitees() + 1);
        GetService<InventoryService>()->Deposit(*reward);
    });
    OnStateUpdated.Raise();
}

std::vector<TesterCommand> InviteFriendsFeature::Commands() {
    return {{"new_invitee", "a friend's letter: an invitation was taken up",
             [this](const std::string&) { HandleNewInvitee({}); }},
            {"reset_invite", "no friend has taken up an invitation yet", [this](const std::string&) {
                 _preferences.SetInt(InviteesCountKey, 0);
                 OnStateUpdated.Raise();
             }}};
}

void InviteFriendsFeature::CheckAndShowInvitesPopup() {
    if (PendingInvitesCount() > 0) ShowPopup();
}

void InviteFriendsFeature::ShowPopup() {
    GetService<PopupService>()->ShowNew<InviteFriendsPopupController>(
        PopupDisplayMode::Regular,
        {.AllowedStates = {StateId::Lobby}, .AllowedClosingByHotkey = false, .CloseOnBlockerClick = false});
}

}  // namespace vantrel
