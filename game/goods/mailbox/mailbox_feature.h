#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "framework/core/config.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"
#include "game/goods/mailbox/mailbox_records.h"

namespace vantrel {

enum class MailboxMessageType {
    freebie = 0,
    deposit = 1,
    purchaseFulfillment = 2,
    newInvitee = 3,
    state = 4
};
BOOST_DESCRIBE_ENUM(MailboxMessageType, freebie, deposit, purchaseFulfillment, newInvitee, state)

enum class MailboxMessageActions { read = 0, dismiss = 1, claim = 2 };
BOOST_DESCRIBE_ENUM(MailboxMessageActions, read, dismiss, claim)

struct MailboxTypePopupConfig {
    MailboxMessageType Type{};
    std::string PopupPrefabName;
};
BOOST_DESCRIBE_STRUCT(MailboxTypePopupConfig, (), (Type, PopupPrefabName))

struct MailboxFeatureConfig : BaseFeatureConfig {
    std::vector<MailboxTypePopupConfig> _typePopups;  ///< for kinds of letters that look unlike the others

    /// Empty for the usual one.
    std::string GetPopupAssetName(MailboxMessageType type) const;
};
BOOST_DESCRIBE_STRUCT(MailboxFeatureConfig, (BaseFeatureConfig), (_typePopups))

/// Brings letters from the server, some with a present in them, and the receipts of what was bought. Each is
/// shown once, and what it brings is paid once, also when the game ends before the server has heard of it.
class MailboxFeature : public BaseFeature {
public:
    /// In the save in which the player gets it: what else comes with it is saved too, or not at all.
    Event<const InboxMessageData&> OnPurchaseClaimed;
    Event<const InboxMessageData&> OnNewInvitee;

    /// Asks for the letters, and reports at once: nobody has to wait for them.
    void InitMailbox(Done onComplete);
    void AddMessage(InboxMessageData message);
    /// From the store, for what was paid for a moment ago. It lasts until it is claimed.
    void AddPurchaseConfirmationMessage(InboxMessageData message);
    /// The letter that brings this product shows a view of its own too.
    void ShowWithPurchase(const std::string& productId, std::string view) {
        _extraViews[productId] = std::move(view);
    }
    /// Empty without one.
    std::string ExtraViewOf(const InboxMessageData& message) const;

    /// What is in it goes to the player, in the same save in which the letter is marked as done.
    void Claim(const InboxMessageData& message);
    /// It is done and brings nothing, or nothing more.
    void Dismiss(const InboxMessageData& message);
    /// The server counts how often a letter is opened again.
    void TellOfReading(const InboxMessageData& message);

    static Items ItemsOf(const InboxMessageData& message);

private:
    /// A link may bring a present, which then comes as a letter.
    void OnDeepLinkUpdated();
    void ProcessMessages();
    void ReadLetters();
    void ShowReceipts();
    void HandleUserStateMessage(const InboxMessageData& message);
    void Show(const InboxMessageData& message, MailboxMessageType type);
    void HandleMessage(const InboxMessageData& message, MailboxMessageActions action);
    void Post(const std::string& address, Done onComplete);
    bool IsClaimed(const InboxMessageData& message) const;

    std::vector<InboxMessageData> _messages;
    std::set<std::string> _shown, _done;             ///< in this run
    std::map<std::string, std::string> _extraViews;  ///< by product
    bool _initialMessages = true;
};

}  // namespace vantrel
