#include "game/goods/inventory/base_item_feature.h"

#include <algorithm>

#include "engine/records/json.h"
#include "framework/core/debugger.h"
#include "framework/core/enum_names.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void BaseItemCurrencyFeature::Deposit(const Items& items) {
    if ((items.*Kind().list).empty()) return;
    for (const Currency& entry : items.*Kind().list) {
        DepositAmount(entry._amount);
        OnItemUpdate.Raise(*this);
    }
    OnDepositComplete.Raise();
}

bool BaseItemCurrencyFeature::CanWithdraw(const Items& items) const {
    int64_t price = 0;
    for (const Currency& entry : items.*Kind().list) price += std::abs(entry._amount);
    return price == 0 || price <= GetAmount();
}

void BalanceItemFeature::Initialize() {
    Listen(GetFeature<UserStateFeature>()->OnUserStateFetched,
           [this](UserStateData&) { OnUserStateFetched(); });
}

UserStateData* BalanceItemFeature::Record() const { return GetFeature<UserStateFeature>()->UserStateData(); }

int64_t BalanceItemFeature::GetAmount() const {
    const UserStateData* record = Record();
    return record ? record->currencyData.*Kind().stock : 0;
}

void BalanceItemFeature::SetAmount(int64_t amount) {
    if (UserStateData* record = Record()) record->currencyData.*Kind().stock = amount;
}

void YinYangItemFeature::DepositAmount(int64_t amount) {
    if (AddCollectedSymbols) return AddCollectedSymbols(amount);
    Debugger::LogError("no event collects this item", EnumName(Kind().type));
}

/// Pieces without a number become ones that the player lacks, all different as long as there are enough.
void PuzzlePieceItemFeature::Deposit(const Items& items) {
    constexpr int noneIsMissing = -1;
    for (PuzzlePieceItem piece : items._puzzlePieces) {
        while (piece._id <= 0) {
            const int missing = ChooseMissingPiece ? ChooseMissingPiece() : noneIsMissing;
            if (missing < 0 || piece._amount <= 1) {
                piece._id = missing;
                break;
            }
            Add({1, missing});
            --piece._amount;
        }
        Add(piece);
        OnItemUpdate.Raise(*this);
    }
    if (!items._puzzlePieces.empty()) OnDepositComplete.Raise();
}

void PuzzlePieceItemFeature::Add(const PuzzlePieceItem& piece) {
    auto& owned = GetFeature<UserStateFeature>()->UserStateData()->currencyData.puzzlePieces;
    const auto same = std::ranges::find(owned, piece._id, &PuzzlePieceItem::_id);
    if (same == owned.end()) {
        owned.push_back(piece);
    } else if ((same->_amount += piece._amount) <= 0) {
        owned.erase(same);
    }
}

std::vector<TesterCommand> CoinItemFeature::Commands() {
    const auto give = [this](const std::string& json) {
        std::vector<ItemGameContent> items;
        std::string error;
        if (!FromJson(json, items, &error)) throw std::invalid_argument(error);
        GetService<InventoryService>()->Deposit(FromGameContentItems(items));
    };
    const auto add = [this](int64_t amount) {
        GetService<InventoryService>()->Deposit(Some(ItemType::Coins, amount));
    };
    return {{"give", R"([{"type": "coin", "amount": 5}, …]: a reward, as the server sends it)", give},
            {"add_coins", "N", [add](const std::string& amount) { add(NumberIn(amount)); }},
            {"zero_coins", "takes them all away", [add, this](const std::string&) { add(-GetAmount()); }}};
}

}  // namespace vantrel
