#pragma once

#include <optional>

#include "engine/base/event.h"
#include "framework/core/config.h"
#include "framework/core/feature_resolver.h"
#include "game/goods/notices/pastime_icon.h"
#include "game/goods/occasions/lobby_popup_source.h"
#include "game/ground/debug/tester_commands.h"
#include "game/ground/items/items.h"

namespace vantrel {

class Preferences;
struct InboxMessageData;

struct InviteFriendsFeatureConfig : BaseFeatureConfig {
    /// The link in the invitation, which the player's id follows. A new player who opens the game with it
    /// counts as invited.
    std::string _inviteLink = "vantrel://invite?deep_link_value=";
    std::vector<Items> _rewards;  ///< for the first friend, for the second, and so on
};
BOOST_DESCRIBE_STRUCT(InviteFriendsFeatureConfig, (BaseFeatureConfig), (_inviteLink, _rewards))

/// Invites friends: puts an invitation into the player's clipboard, to be pasted wherever their friends read
/// it, sends it to those whom the friends network knows, and pays for the first friends who take it up.
class InviteFriendsFeature : public BaseFeature,
                             public IPastime,
                             public ILobbyPopupSource,
                             public ITesterCommands {
public:
    explicit InviteFriendsFeature(Preferences& preferences) : _preferences(preferences) {}

    /// Raised with whether the friends network has sent the invitation. If not, it waits in the clipboard.
    Event<bool> OnInvited;
    /// Raised while the friend is saved, so that whatever else the friend brings is saved in the same step.
    Event<> OnNewInvitee;

    void Invite();
    /// Counts the friend of a letter: once, however often it comes. The player hears of it as soon as they
    /// are in the lobby.
    void HandleNewInvitee(const InboxMessageData& letter);

    const std::vector<Items>& Rewards() const { return _config._rewards; }
    /// How many friends have brought the player a reward.
    int Invitees() const;
    int PendingInvitesCount() const;
    /// The reward for the next invited friend who was not paid for yet; none without any. It is the one that
    /// was promised when they came, even if the settings have changed.
    std::optional<Items> NextReward() const;
    /// Pays the reward for the next friend who waits for it.
    void GrantReward();

    void CheckAndShowInvitesPopup();
    void CheckAndShowPopup() override { CheckAndShowInvitesPopup(); }
    LobbyTurn Turn() const override { return LobbyTurn::Friends; }
    void ShowPopup();

    PastimeSign Sign() const override { return {.isShown = true}; }
    void OnLobbyIconClick() override { ShowPopup(); }
    std::vector<TesterCommand> Commands() override;

protected:
    void Initialize() override;

private:
    void Shared(const char* target, std::optional<bool> isSent = {});

    Preferences& _preferences;
    InviteFriendsFeatureConfig _config;
};

}  // namespace vantrel
