#include "game/goods/mailbox/mailbox_feature.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "engine/records/entry_by_entry.h"
#include "framework/attribution/deep_link_service.h"
#include "framework/content/content_schema.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/config_resolver.h"
#include "framework/core/debugger.h"
#include "framework/core/enum_names.h"
#include "framework/flow/mono_service.h"
#include "framework/net/http_service.h"
#include "framework/popups/popup_service.h"
#include "framework/states/fsm.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/mailbox/level_keeper.h"
#include "game/goods/mailbox/mailbox_message_popup.h"
#include "game/goods/mailbox/play_clock.h"
#include "game/goods/shop/shop_records.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/items/item_kinds.h"
#include "game/ground/items/paid_names.h"
#include "game/ground/states/state_ids.h"
#include "game/player/login/login_service.h"
#include "game/player/realtime/ably_service.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

struct InboxResponse {
    std::optional<EntryByEntry<InboxMessageData>> messages;
};
BOOST_DESCRIBE_STRUCT(InboxResponse, (), (messages))

struct MessageActionResponse {
    bool success = false;
};
BOOST_DESCRIBE_STRUCT(MessageActionResponse, (), (success))

/// What tells one letter from another. The receipts of older games have no number.
std::string KeyOf(const InboxMessageData& message) {
    if (!message.id.empty()) return message.id;
    return "purchase " + (message.order.empty() ? message.args.productId : message.order);
}

/// Leaves out whatever brings nothing or would take something away, in chests too, and counts it. A chest
/// needs no amount.
size_t EraseDebts(std::vector<ItemGameContent>& items) {
    size_t count = 0;
    for (ItemGameContent& item : items) count += EraseDebts(item.contents);
    return count + std::erase_if(items, [](const ItemGameContent& item) {
               const bool isChest = item.type == KindOf(ItemType::Chest).sentAs;
               return item.amount <= 0 && (!isChest || item.contents.empty());
           });
}

/// The name as one part of an address. It comes from outside and must not lead to another address, so it is
/// empty for "." and "..".
std::string PartOfAddress(const std::string& name) { return name == "." || name == ".." ? "" : Escape(name); }

}  // namespace

std::string MailboxFeatureConfig::GetPopupAssetName(MailboxMessageType type) const {
    const auto own = std::ranges::find(_typePopups, type, &MailboxTypePopupConfig::Type);
    return own == _typePopups.end() ? "" : own->PopupPrefabName;
}

Items MailboxFeature::ItemsOf(const InboxMessageData& message) {
    if (message.ManualItems.Any()) return message.ManualItems;
    std::vector<ItemGameContent> items = message.args.items;
    // Only letters that correct the player's record may take something away.
    if (message.type != EnumName(MailboxMessageType::state)) {
        if (EraseDebts(items) > 0) Debugger::LogError("mailbox message with amounts below 1", message.id);
    }
    return FromGameContentItems(items);
}

void MailboxFeature::InitMailbox(Done onComplete) {
    auto* login = GetService<LoginService>();
    auto* realtime = GetService<AblyService>();
    Keep(realtime->SubscribeToChannel("user:" + login->LoginData().userId + ":messages", "new",
                                      [this, realtime](const AblyService::Message& news) {
                                          InboxMessageData message;
                                          if (realtime->TryParseMessageData(news, message))
                                              return AddMessage(std::move(message));
                                          Debugger::LogError("Mailbox message InboxMessageData parse error");
                                      }));
    Listen(realtime->OnReconnected, [this] { AskForLetters(); });
    AskForLetters();
    OnDeepLinkUpdated();
    Listen(GetService<DeepLinkService>()->OnDeepLinkActivated, [this] { OnDeepLinkUpdated(); });
    // No popup is accepted while the game changes to another state.
    if (auto* fsm = Services()->Find<ClientFSM>())
        Listen(fsm->OnStateChange, [this](FSMState&) { ProcessMessages(); });
    Report(onComplete);
}

void MailboxFeature::AskForLetters() {
    const auto* login = GetService<LoginService>();
    (void)isContentRecord<InboxMessageData>;  // where there is no server, they come from the content
    GetService<HTTPService>()->Get<std::optional<InboxResponse>>(
        login->MailboxUrl() + "inbox",
        [this](const APIResponse<std::optional<InboxResponse>>& response) {
            if (response.Success() && response.Data && response.Data->messages) {
                _messages = *response.Data->messages;
                ForgetOldest(GetFeature<UserStateFeature>()->Part<MailboxRecord>().claimedMessages,
                             [this](const std::string& id) {
                                 return std::ranges::find(_messages, id, &InboxMessageData::id) !=
                                        _messages.end();
                             });
            }
            ProcessMessages();
            _initialMessages = false;
        },
        login->SignedOptions());
}

void MailboxFeature::OnDeepLinkUpdated() {
    const auto* login = GetService<LoginService>();
    std::string key;
    if (!login->TryGetDeepLinkValue(DeepLinkType::freebie, key)) return;
    if (key = PartOfAddress(key); key.empty()) return;
    Post(login->EngagementKeysUrl() + key + "/activate", [this](const Result& result) {
        // At the start its letter is written before anybody listens for news.
        if (result.Success()) AskForLetters();
    });
}

void MailboxFeature::Post(const std::string& address, Done onComplete) {
    GetService<HTTPService>()->Post<MessageActionResponse>(
        address,
        [onComplete](const APIResponse<MessageActionResponse>& response) { Report(onComplete, response); },
        GetService<LoginService>()->SignedOptions());
}

void MailboxFeature::AddMessage(InboxMessageData message) {
    _messages.push_back(std::move(message));
    ProcessMessages();
}

void MailboxFeature::AddPurchaseConfirmationMessage(InboxMessageData message, bool isNew) {
    auto* user = GetFeature<UserStateFeature>();
    user->Part<MailboxRecord>().purchaseConfirmationMessages.push_back(message);
    user->SaveUserData();
    Show(message, MailboxMessageType::purchaseFulfillment, isNew);
    ProcessMessages();  // the server's letter about it may lie here, too
}

std::string MailboxFeature::ExtraViewOf(const InboxMessageData& message) const {
    const auto view = _extraViews.find(message.args.productId);
    const auto& bought = GetFeature<UserStateFeature>()->Part<ShopRecord>().notFirstTimePurchasePackIds;
    return view == _extraViews.end() || Contains(bought, view->first) ? "" : view->second;
}

bool MailboxFeature::IsClaimed(const InboxMessageData& message) const {
    const auto& claimed = GetFeature<UserStateFeature>()->Part<MailboxRecord>().claimedMessages;
    return !message.id.empty() && Contains(claimed, message.id);
}

void MailboxFeature::ProcessMessages() {
    ReadLetters();
    ShowReceipts();
}

/// Reads the letters in their order. One of a kind that only a newer game knows stops this: all behind it
/// wait too, and so do the letters about invited friends. One that brings such a thing waits alone.
void MailboxFeature::ReadLetters() {
    std::vector<InboxMessageData> invitees;
    for (const InboxMessageData& message : std::vector(_messages)) {
        const auto type = EnumFromName<MailboxMessageType>(message.type);
        if (!type) return Debugger::Log("unknown mailbox message type", message.type);
        const bool isForEyes = *type != MailboxMessageType::state && *type != MailboxMessageType::newInvitee;
        const auto& items = message.args.items;
        // Without a name it would be paid at each start.
        if (message.id.empty() || !(isForEyes ? CanBeGiven(items) : AreAllKnown(items))) continue;
        if (IsClaimed(message)) {  // the server has not heard of it yet
            HandleMessage(message, isForEyes ? MailboxMessageActions::claim : MailboxMessageActions::dismiss);
        } else if (*type == MailboxMessageType::newInvitee) {
            invitees.push_back(message);
        } else if (*type == MailboxMessageType::state) {
            if (_initialMessages) _corrections.insert(message.id);
            if (_corrections.contains(message.id) && CanBeCorrected()) HandleUserStateMessage(message);
        } else {
            Show(message, *type, !_initialMessages);
        }
    }
    for (const InboxMessageData& message : invitees) {
        if (!IsClaimed(message)) OnNewInvitee.Raise(message);
    }
}

void MailboxFeature::ShowReceipts() {
    const auto receipts = GetFeature<UserStateFeature>()->Part<MailboxRecord>().purchaseConfirmationMessages;
    for (const InboxMessageData& receipt : receipts)
        Show(receipt, MailboxMessageType::purchaseFulfillment, !_initialMessages);
}

/// A new player's starting balances would overwrite what was paid before them, and whoever wins a level has
/// to win the one that they have played.
bool MailboxFeature::CanBeCorrected() const {
    const auto* fsm = Services()->Find<ClientFSM>();
    const bool isPlaying = fsm && fsm->To() == static_cast<int>(StateId::Gameplay);
    return !isPlaying && !GetFeature<UserStateFeature>()->UserStateData()->isInitialInventoryPending;
}

/// Support has set the player's record right.
void MailboxFeature::HandleUserStateMessage(const InboxMessageData& message) {
    auto* user = GetFeature<UserStateFeature>();
    user->SaveTogether([&] {
        if (message.args.level > 0) {
            for (ILevelKeeper* keeper : Features()->All<ILevelKeeper>()) keeper->SetLevel(message.args.level);
        }
        GetService<InventoryService>()->Deposit(ItemsOf(message));
        Dismiss(message);
    });
}

void MailboxFeature::Dismiss(const InboxMessageData& message) {
    auto* user = GetFeature<UserStateFeature>();
    user->SaveTogether([&] {
        if (!message.id.empty()) user->Part<MailboxRecord>().claimedMessages.push_back(message.id);
    });
    HandleMessage(message, MailboxMessageActions::dismiss);
}

void MailboxFeature::Show(const InboxMessageData& message, MailboxMessageType type, bool isNew) {
    if (!_shown.insert(KeyOf(message)).second) return;
    // What comes while somebody plays, or has just paid, is seen at once. Letters that lay there before wait
    // until the player is home, and presents also until no time is lost by them.
    const auto* fsm = Services()->Find<ClientFSM>();
    const bool isPlaying = fsm && fsm->IsIn(StateId::Gameplay);
    const bool isAgainstTheClock = std::ranges::any_of(
        Features()->All<IPlayClock>(), [](const IPlayClock* clock) { return clock->IsAgainstTheClock(); });
    const bool isAtOnce =
        isNew && (type == MailboxMessageType::purchaseFulfillment || (isPlaying && !isAgainstTheClock));
    PopupOptions options{.AllowedClosingByHotkey = false,
                         .CloseOnBlockerClick = false,
                         // A beginner only passes through the lobby.
                         .CloseReaction = PopupCloseReaction::None};
    if (!isAtOnce) options.AllowedStates = {StateId::Lobby};
    const auto popup = GetService<ControllerFactory>()->Create<MailboxMessagePopupController>(message);
    if (const auto* config = Configs()->GetConfig<MailboxFeatureConfig>())
        popup->ConfigAssetName = config->GetPopupAssetName(type);
    GetService<PopupService>()->Show(
        popup, isAtOnce ? PopupDisplayMode::OnTopShowPrevious : PopupDisplayMode::Regular,
        std::move(options));
    if (popup->State() == PopupState::Closed) _shown.erase(KeyOf(message));  // nobody takes it now
}

void MailboxFeature::Claim(const InboxMessageData& message) {
    if (IsClaimed(message)) return;
    auto* user = GetFeature<UserStateFeature>();
    bool isThere = !message.id.empty();
    user->SaveTogether([&] {
        auto& purchases = user->Part<MailboxRecord>().purchaseConfirmationMessages;
        const auto purchase = std::ranges::find_if(
            purchases, [key = KeyOf(message)](const auto& other) { return key == KeyOf(other); });
        if (purchase != purchases.end()) {
            purchases.erase(purchase);
            isThere = true;
        }
        if (!isThere) return;
        if (!message.id.empty()) user->Part<MailboxRecord>().claimedMessages.push_back(message.id);
        GetService<InventoryService>()->Deposit(ItemsOf(message));
        if (message.type == EnumName(MailboxMessageType::purchaseFulfillment))
            OnPurchaseClaimed.Raise(message);
    });
    if (!isThere) return;
    HandleMessage(message, MailboxMessageActions::claim);
    // Purchases have an event of their own.
    if (message.id.empty() || message.type == EnumName(MailboxMessageType::purchaseFulfillment)) return;
    TrackFlow(BIAnalyticsEvent::message_claimed, CurrencyFlowType::In, ItemsOf(message),
              {{"message_id", Value(message.id)}, {"type", Value(message.type)}});
}

void MailboxFeature::TellOfReading(const InboxMessageData& message) {
    if (message.readAt.value_or(0) > 0) HandleMessage(message, MailboxMessageActions::read);
}

/// The server strikes a letter off when it hears of it, so it hears only of what has reached the disk. What
/// it misses it hears at the next start, when it names the letter again.
void MailboxFeature::HandleMessage(const InboxMessageData& message, MailboxMessageActions action) {
    if (action != MailboxMessageActions::read)
        std::erase_if(_messages, [key = KeyOf(message)](const auto& other) { return key == KeyOf(other); });
    const auto* login = Services()->Find<LoginService>();
    const std::string letter = PartOfAddress(message.id);
    if (!login || letter.empty()) return;
    // In the next frame the change is whole that this belongs to.
    GetService<MonoService>()->WaitForUpdateFrames(
        1, [this, address = login->MailboxUrl() + letter + "/" + std::string(EnumName(action))] {
            if (GetFeature<UserStateFeature>()->IsOnDisk()) Post(address, {});
        });
}

}  // namespace vantrel
