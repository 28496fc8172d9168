#include "game/inventory/item_feature.h"

#include "framework/core/debugger.h"
#include "framework/core/enum_names.h"
#include "game/user/user_state_feature.h"

namespace vantrel {

namespace {

void RefuseDeposit(ItemType type) { Debugger::LogError("there is nowhere to put this yet", EnumName(type)); }

}  // namespace

void CurrencyItemFeature::Deposit(const Items& items) {
    if ((items.*_list).empty()) return;
    for (const Currency& entry : items.*_list) {
        DepositAmount(entry._amount);
        OnItemUpdate.Raise(*this);
    }
    OnDepositComplete.Raise();
}

bool CurrencyItemFeature::CanWithdraw(const Items& items) const {
    int64_t price = 0;
    for (const Currency& entry : items.*_list) price += std::abs(entry._amount);
    return price == 0 || price <= GetAmount();
}

void BalanceItemFeature::Initialize() {
    _fetched = GetFeature<UserStateFeature>()->OnUserStateFetched.Add(
        [this](UserStateData&) { OnUserStateFetched(); });
}

UserStateData* BalanceItemFeature::Record() const { return GetFeature<UserStateFeature>()->UserStateData(); }

int64_t BalanceItemFeature::GetAmount() const {
    const UserStateData* record = Record();
    return record ? record->currencyData.*_balance : 0;
}

void BalanceItemFeature::SetAmount(int64_t amount) {
    if (UserStateData* record = Record()) record->currencyData.*_balance = amount;
}

void BalanceItemFeature::Dispose() {
    _fetched.End();
    ItemFeature::Dispose();
}

void FutureItemFeature::DepositAmount(int64_t) { RefuseDeposit(Type()); }

void PuzzlePieceItemFeature::Deposit(const Items& items) {
    if (!items._puzzlePieces.empty()) RefuseDeposit(Type());
}

}  // namespace vantrel
