#include "game/goods/mailbox/mailbox_feature.h"

#include <algorithm>

#include "framework/controllers/controller_factory.h"
#include "framework/core/debugger.h"
#include "framework/core/enum_names.h"
#include "framework/net/http_service.h"
#include "framework/overlays/toaster_service.h"
#include "framework/popups/popup_service.h"
#include "framework/states/fsm.h"
#include "framework/ui/localized_text.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/mailbox/level_keeper.h"
#include "game/goods/mailbox/mailbox_message_popup.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/states/state_ids.h"
#include "game/player/login/login_service.h"
#include "game/player/realtime/ably_service.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

struct InboxResponse {
    std::vector<InboxMessageData> messages;
};
BOOST_DESCRIBE_STRUCT(InboxResponse, (), (messages))

struct MessageActionResponse {
    bool success = false;
};
BOOST_DESCRIBE_STRUCT(MessageActionResponse, (), (success))

bool AreSame(const InboxMessageData& a, const InboxMessageData& b) {
    return a.id == b.id && a.type == b.type && a.args.productId == b.args.productId;
}

/// Receipts have no id of their own.
std::string KeyOf(const InboxMessageData& message) {
    return message.id.empty() ? "purchase " + message.args.productId : message.id;
}

}  // namespace

Items MailboxFeature::ItemsOf(const InboxMessageData& message) {
    if (message.ManualItems.Any()) return message.ManualItems;
    std::vector<ItemGameContent> items = message.args.items;
    // Letters give. Only who sets a record right may take something.
    if (message.type != EnumName(MailboxMessageType::state)) {
        const size_t wrong =
            std::erase_if(items, [](const ItemGameContent& item) { return item.amount <= 0; });
        if (wrong > 0) Debugger::LogError("a letter with amounts that make no sense", message.id);
    }
    return FromGameContentItems(items);
}

void MailboxFeature::InitMailbox(Done onComplete) {
    auto* login = GetService<LoginService>();
    auto* realtime = GetService<AblyService>();
    _news =
        realtime->SubscribeToChannel("user:" + login->LoginData().userId + ":messages", "new",
                                     [this, realtime](const AblyService::Message& news) {
                                         InboxMessageData message;
                                         if (realtime->TryParseMessageData(news, message))
                                             return AddMessage(std::move(message));
                                         Debugger::LogError("Mailbox message InboxMessageData parse error");
                                     });
    GetService<HTTPService>()->Get<std::optional<InboxResponse>>(
        login->MailboxUrl() + "inbox",
        [this](const APIResponse<std::optional<InboxResponse>>& response) {
            _messages = response.Success() && response.Data ? response.Data->messages
                                                            : std::vector<InboxMessageData>();
            ProcessMessages();
            _initialMessages = false;
        },
        login->SignedOptions());
    vantrel::Report(onComplete);
}

void MailboxFeature::AddMessage(InboxMessageData message) {
    _messages.push_back(std::move(message));
    ProcessMessages();
}

void MailboxFeature::AddPurchaseConfirmationMessage(InboxMessageData message) {
    auto* user = GetFeature<UserStateFeature>();
    _shown.erase(KeyOf(message));  // the same may be bought again
    user->Part<MailboxRecord>().purchaseConfirmationMessages.push_back(std::move(message));
    user->SaveUserData();
    ProcessMessages();
}

std::string MailboxFeature::ExtraViewOf(const InboxMessageData& message) const {
    const auto view = _extraViews.find(message.args.productId);
    return view == _extraViews.end() ? "" : view->second;
}

bool MailboxFeature::IsClaimed(const InboxMessageData& message) const {
    const auto& claimed = GetFeature<UserStateFeature>()->Part<MailboxRecord>().claimedMessages;
    return !message.id.empty() && std::find(claimed.begin(), claimed.end(), message.id) != claimed.end();
}

void MailboxFeature::ProcessMessages() {
    std::vector<InboxMessageData> messages = _messages;
    const auto& purchases =
        GetFeature<UserStateFeature>()->Part<MailboxRecord>().purchaseConfirmationMessages;
    messages.insert(messages.end(), purchases.begin(), purchases.end());
    for (const InboxMessageData& message : messages) {
        const auto type = EnumFromName<MailboxMessageType>(message.type);
        if (!type) {
            Debugger::Log("a letter of a kind that only a newer game knows", message.type);
        } else if (IsClaimed(message)) {
            Report(message, MailboxMessageActions::claim);  // the server has not heard of it yet
        } else if (*type == MailboxMessageType::state) {
            if (_initialMessages) ApplyState(message);
        } else if (*type == MailboxMessageType::newInvitee) {
            OnNewInvitee.Raise(message);
        } else if (_shown.insert(KeyOf(message)).second) {
            Show(message, *type);
            if (!_initialMessages && *type != MailboxMessageType::purchaseFulfillment) TellOfLetter();
        }
    }
}

/// At home it opens by itself; in a level the player hears of it.
void MailboxFeature::TellOfLetter() const {
    const auto* fsm = Services()->Find<ClientFSM>();
    const FSMState* state = fsm ? fsm->CurrentState() : nullptr;
    auto* toasters = Services()->Find<ToasterService>();
    if (toasters && state && state->StateId() == static_cast<int>(StateId::Gameplay))
        toasters->ShowToaster("LetterToaster", Localized("A letter waits for you at home."));
}

/// Support has set the player's record right.
void MailboxFeature::ApplyState(const InboxMessageData& message) {
    auto* user = GetFeature<UserStateFeature>();
    user->SaveTogether([&] {
        if (message.args.level > 0) {
            for (ILevelKeeper* keeper : Features()->All<ILevelKeeper>()) keeper->SetLevel(message.args.level);
        }
        if (!message.id.empty()) user->Part<MailboxRecord>().claimedMessages.push_back(message.id);
        GetService<InventoryService>()->Deposit(ItemsOf(message));
    });
    Report(message, MailboxMessageActions::dismiss);
}

void MailboxFeature::Show(const InboxMessageData& message, MailboxMessageType type) {
    auto options = std::make_shared<PopupOptions>();
    options->AllowedClosingByHotkey = options->CloseOnBlockerClick = false;
    // Whoever has paid sees it at once; letters wait until the player is home.
    const bool isPurchase = type == MailboxMessageType::purchaseFulfillment && !_initialMessages;
    if (!isPurchase) options->AllowOnState(StateId::Lobby);
    GetService<PopupService>()->Show(
        GetService<ControllerFactory>()->Create<MailboxMessagePopupController>(message),
        isPurchase ? PopupDisplayMode::OnTopShowPrevious : PopupDisplayMode::Regular, {}, options);
}

void MailboxFeature::Claim(const InboxMessageData& message) {
    if (IsClaimed(message)) return;
    auto* user = GetFeature<UserStateFeature>();
    bool isThere = !message.id.empty();
    user->SaveTogether([&] {
        auto& purchases = user->Part<MailboxRecord>().purchaseConfirmationMessages;
        const auto purchase = std::find_if(purchases.begin(), purchases.end(),
                                           [&](const auto& other) { return AreSame(message, other); });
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
    Report(message, MailboxMessageActions::claim);
    auto* analytics = Services()->Find<IBIAnalyticsService>();
    // Purchases have an event of their own.
    if (!analytics || message.id.empty() || message.type == EnumName(MailboxMessageType::purchaseFulfillment))
        return;
    analytics->EmitFlow(BIAnalyticsEvent::message_claimed, CurrencyFlowType::In, ItemsOf(message),
                        {{"message_id", Value(message.id)}, {"type", Value(message.type)}});
}

void MailboxFeature::Report(const InboxMessageData& message, MailboxMessageActions action) {
    std::erase_if(_messages, [&](const InboxMessageData& other) { return AreSame(message, other); });
    // An id is part of the address: only what can't lead elsewhere.
    const bool isPlain = std::all_of(message.id.begin(), message.id.end(), [](char c) {
        return std::isalnum(static_cast<unsigned char>(c)) || c == '-' || c == '_';
    });
    if (message.id.empty() || !isPlain) return;
    auto* login = GetService<LoginService>();
    GetService<HTTPService>()->Post<MessageActionResponse, MessageActionResponse>(
        login->MailboxUrl() + message.id + "/" + std::string(EnumName(action)), MessageActionResponse(),
        [this, id = message.id](const APIResponse<MessageActionResponse>& response) {
            // Once the server knows, it will not send the letter again.
            auto* user = GetFeature<UserStateFeature>()->UserStateData();
            if (response.Success() && user) std::erase(user->Part<MailboxRecord>().claimedMessages, id);
        },
        login->SignedOptions());
}

}  // namespace vantrel
