#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/ground/items/items.h"

namespace vantrel {

struct InboxArgs {
    std::vector<ItemGameContent> items;
    std::string productId;
    int level = 0;

    /// Support may also take back what was too much, and leave the level as it is.
    static constexpr FieldNote fieldNotes[] = {{"items", AnyNumber}, {.field = "level", .least = -1}};
};
BOOST_DESCRIBE_STRUCT(InboxArgs, (), (items, productId, level))

struct InboxMessageData {
    std::string id, type;
    std::optional<double> readAt;
    std::string title, description;
    InboxArgs args;
    Items ManualItems;
    std::string order;  ///< of a receipt that the shop has written; the server's letters have an id instead

    static constexpr FieldNote fieldNotes[] = {{"readAt", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(InboxMessageData, (), (id, type, readAt, title, description, args, ManualItems, order))

/// The mailbox's part of the player's record.
struct MailboxRecord {
    std::vector<InboxMessageData> purchaseConfirmationMessages;
    std::vector<std::string> claimedMessages;  ///< the last ones that are done: they may be sent again
};
BOOST_DESCRIBE_STRUCT(MailboxRecord, (), (purchaseConfirmationMessages, claimedMessages))

}  // namespace vantrel
