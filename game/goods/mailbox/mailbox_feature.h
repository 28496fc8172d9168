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

    /// The view for letters of a kind, empty for the usual one.
    std::string GetPopupAssetName(MailboxMessageType type) const;
};
BOOST_DESCRIBE_STRUCT(MailboxFeatureConfig, (BaseFeatureConfig), (_typePopups))

/// Brings letters from the server, some with a present in them, and the receipts of what was bought. Each
/// comes at every start until the player has taken it, and what it brings is paid once, also when the game
/// ends before the server has heard of it.
class MailboxFeature : public BaseFeature {
public:
    /// Raised in the save in which the player gets a purchase: what else comes with it is saved too, or not
    /// at all.
    Event<const InboxMessageData&> OnPurchaseClaimed;
    Event<const InboxMessageData&> OnNewInvitee;

    /// Asks for the letters, and reports at once: nobody has to wait for them.
    void InitMailbox(Done onComplete);
    void AddMessage(InboxMessageData message);
    /// Adds the store's letter for what was paid for a moment ago, or before: then it waits for its turn in
    /// the lobby. It lasts until it is claimed.
    void AddPurchaseConfirmationMessage(InboxMessageData message, bool isNew = true);
    /// Lets the letter that brings this product show a view of its own too.
    void ShowWithPurchase(const std::string& productId, std::string view) {
        _extraViews[productId] = std::move(view);
    }
    /// The view that comes with a letter, empty without one.
    std::string ExtraViewOf(const InboxMessageData& message) const;

    /// Pays what is in the letter, in the same save in which it is marked as done.
    void Claim(const InboxMessageData& message);
    /// Marks a letter as done that brings nothing, or nothing more.
    void Dismiss(const InboxMessageData& message);
    /// Tells the server that a letter was opened again, since it counts that.
    void TellOfReading(const InboxMessageData& message);

    static Items ItemsOf(const InboxMessageData& message);

private:
    /// Fetches the present that a link may bring. It then comes as a letter.
    void OnDeepLinkUpdated();
    void AskForLetters();
    void ProcessMessages();
    void ReadLetters();
    void ShowReceipts();
    bool CanBeCorrected() const;
    void HandleUserStateMessage(const InboxMessageData& message);
    /// Shows it once in a run of the game. What is new may come while somebody plays.
    void Show(const InboxMessageData& message, MailboxMessageType type, bool isNew);
    void HandleMessage(const InboxMessageData& message, MailboxMessageActions action);
    void Post(const std::string& address, Done onComplete);
    bool IsClaimed(const InboxMessageData& message) const;

    std::vector<InboxMessageData> _messages;
    std::set<std::string> _shown;                    ///< in this run
    std::set<std::string> _corrections;              ///< support's letters that were there at the start
    std::map<std::string, std::string> _extraViews;  ///< by product
    bool _initialMessages = true;
};

}  // namespace vantrel
