#include "game/events/base/live_event_feature.h"

#include <algorithm>

#include "engine/scene/scene.h"
#include "engine/storage/preferences.h"
#include "framework/controllers/controller_factory.h"
#include "framework/popups/popup_service.h"
#include "game/events/base/event_notices.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/chest/chest_item_feature.h"
#include "game/goods/chest/collect_and_open.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/notices/info_popup.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/states/state_ids.h"
#include "game/level/progress/level_feature.h"
#include "game/people/profile/edit_profile_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

/// Among the details of a chest: the end of the cycle in which it was won. It is not reported.
constexpr char CycleOfChest[] = "cycle";

auto Find(std::vector<CycleEnd>& ends, const std::string& event, int64_t endTime) {
    return std::ranges::find_if(
        ends, [&](const CycleEnd& end) { return end.event == event && end.endTime == endTime; });
}

}  // namespace

Items Unpacked(Items reward) {
    for (const ChestItem& chest : std::exchange(reward._chests, {})) reward = reward + chest._items;
    return reward;
}

void LiveEventFeature::Init() {
    UpdateCycle();
    Listen(GetFeature<UserStateFeature>()->OnSaveUserState, [this](SaveUsrStateReason) { KeepEnding(); });
    Listen(GetFeature<LevelFeature>()->OnLevelUpdated, [this](int) { UpdateCycle(); });
}

Preferences& LiveEventFeature::Storage() const {
    return *GetService<ControllerFactory>()->GetScene().Engine().preferences;
}

int64_t LiveEventFeature::GetRemainingTime() const { return DateTimeUtils::SecondsLeft(Now().end); }

bool LiveEventFeature::IsOpen() const { return IsUnlocked() && HasMilestones() && GetRemainingTime() > 0; }

bool LiveEventFeature::IsActive() const { return IsOpen() && Record().end == Now().end; }

/// An inactive event does not mean that its cycle is over: the server may just be out of reach.
bool LiveEventFeature::HasEnded() const {
    const int64_t end = Record().end;
    return end != 0 && !IsActive() && (IsOpen() || DateTimeUtils::SecondsLeft(end) <= 0);
}

std::vector<CycleEnd>& LiveEventFeature::Ends() const {
    return GetFeature<UserStateFeature>()->Part<CycleEndsRecord>().cycleEnds;
}

bool LiveEventFeature::IsUntold(const CycleEnd& end) const {
    return end.event == GiverName() && end.endTime != Record().end;
}

const CycleEnd* LiveEventFeature::UntoldEnd() const {
    const auto& ends = Ends();
    const auto untold = std::ranges::find_if(ends, [this](const CycleEnd& end) { return IsUntold(end); });
    return untold == ends.end() ? nullptr : &*untold;
}

CycleEnd& LiveEventFeature::Ending() const {
    const auto known = Find(Ends(), GiverName(), Record().end);
    if (known != Ends().end()) return *known;
    return Ends().emplace_back(CycleEnd{.event = GiverName(), .endTime = Record().end});
}

void LiveEventFeature::ForgetEnd(const CycleEnd& end) { Ends().erase(Find(Ends(), end.event, end.endTime)); }

/// Notes how the cycle will end while it is on: later, the settings may be those of another one.
void LiveEventFeature::KeepEnding() const {
    if (!IsActive()) return;
    CycleEnd& kept = Ending();
    kept = HowItEnds();
    kept.event = GiverName();
    kept.endTime = Record().end;
}

/// While the device's date was wrong, the player may have entered a later cycle than the one that is on. What
/// was reached there then belongs to the current one, and nobody is told that the later one has ended.
void LiveEventFeature::ReturnFromLaterCycle() {
    const int64_t current = Now().end;
    if (current == 0 || Record().end <= current) return;
    ForgetEnd(Ending());
    EnterCycle();
}

/// A cycle that was over by a wrong date may be on again. The player still hears of its first end, which gets
/// a time of its own.
void LiveEventFeature::EnterCycle() {
    const int64_t end = Record().end = Now().end;
    const auto told = Find(Ends(), GiverName(), end);
    if (told == Ends().end()) return;
    int64_t free = end;
    while (Find(Ends(), GiverName(), free) != Ends().end()) --free;
    told->endTime = free;
}

void LiveEventFeature::UpdateCycle() {
    CheckSettings();
    ReturnFromLaterCycle();
    KeepEnding();
    auto* user = GetFeature<UserStateFeature>();
    const bool hasEnded = HasEnded();
    if (hasEnded) {
        user->SaveTogether([this] {
            const CycleEnd end = Ending();
            if (!end.isWorthTelling && !end.availableReward.Any()) ForgetEnd(end);
            Record().end = 0;
            OnCycleEnded(end);
        });
        OnStateUpdated.Raise();  // for the windows of this cycle, before the next one begins
    }
    const bool begins = IsOpen() && !IsActive();
    if (begins) {
        user->SaveTogether([this] {
            for (const std::string& mark : {_identity.announcementShown, _identity.endShown}) Forget(mark);
            BeginCycle();
            EnterCycle();
            Record().doubleRewardsUsed = 0;
        });
    }
    OnCycleUpdated();
    OnStateUpdated.Raise();
    AwaitNext([this] { UpdateCycle(); }, [this] { OnStateUpdated.Raise(); });
    if (begins || (hasEnded && UntoldEnd())) OnNews.Raise();
}

void LiveEventFeature::EndCycle() {
    GetFeature<UserStateFeature>()->SaveTogether([this] {
        KeepEnding();
        int64_t& end = Ending().endTime;
        end = Record().end = ToUnixMs(DateTimeUtils::GetUtcNow());
    });
    UpdateCycle();
}

void LiveEventFeature::CloseCycle(CycleEnd end, const PackageViewV2* from, std::function<void()> onReceived) {
    if (!IsUntold(end) || Find(Ends(), end.event, end.endTime) == Ends().end()) return onReceived();
    if (!IsActive() && !_identity.endShown.empty()) Remember(_identity.endShown, 1);
    const auto markAsTold = [&] { ForgetEnd(end); };
    if (!end.availableReward.Any()) {
        GetFeature<UserStateFeature>()->SaveTogether(markAsTold);
        return onReceived();
    }
    const auto* details = end.details.As<Value::Map>();
    const auto markAsPaid = [&] {
        markAsTold();
        OnEndPaid(end);
    };
    Pay(end.availableReward, details ? *details : Value::Map(), from, markAsPaid, [this, onReceived] {
        ShowInterstitial();
        onReceived();
    });
}

bool LiveEventFeature::CanDoubleRewards() const {
    const int limit = Now().maxDoubleRewards;
    return IsActive() && _identity.offers &&
           (GetFeature<AdsFeature>()->Offers().*_identity.offers).doubleRewards &&
           (limit == 0 || Record().doubleRewardsUsed < limit);
}

void LiveEventFeature::TryDepositRewardWithDoubleOption(const Items& reward, const PackageViewV2* from,
                                                        const std::function<void()>& markAsPaid,
                                                        std::function<void()> onReceived) {
    const auto pay = [&] {
        markAsPaid();
        Ending().availableReward = {};
    };
    onReceived = WithinCycle(std::move(onReceived));
    Value::Map details = DetailsOfReward();
    if (reward.HasChest()) {
        if (CanDoubleRewards()) GetFeature<ChestItemFeature>()->ActivateDoubleRewardForTheNextChest();
        details.emplace_back(CycleOfChest, Record().end);
    }
    Pay(reward, details, from, pay, std::move(onReceived));
}

void LiveEventFeature::Pay(const Items& reward, const Value::Map& details, const PackageViewV2* from,
                           const std::function<void()>& markAsPaid, std::function<void()> onReceived) {
    auto* chests = GetFeature<ChestItemFeature>();
    const bool hasChest = reward.HasChest();
    if (hasChest) chests->SetGiverOfTheNextChest(*this, details);
    const auto pay = [&] {
        GetFeature<UserStateFeature>()->SaveTogether([&] {
            markAsPaid();
            if (_identity.avatar)
                GetFeature<EditProfileFeature>()->UpdateLockedAvatarProgress(*_identity.avatar);
            GetService<InventoryService>()->Deposit(reward);
        });
        if (!hasChest) SendAnalytics(reward, details, false);
    };
    if (from) return CollectAndOpen(reward, *from, pay, std::move(onReceived));
    pay();
    chests->WhenAllAreOpened(std::move(onReceived));
}

/// Each cycle has its own number of doublings, so a chest that is opened in a later cycle does not count
/// there.
void LiveEventFeature::OnChestDoubled(const Value& details) {
    const Value* cycle = details.Find(CycleOfChest);
    if (cycle && *cycle == Value(Record().end)) ++Record().doubleRewardsUsed;
}

void LiveEventFeature::OnChestReceived(const ChestItem& chest, const Value& details, bool isDoubled) {
    Items received;
    received._chests = {chest};
    const auto* known = details.As<Value::Map>();
    Value::Map reported = known ? *known : Value::Map();
    std::erase_if(reported, [](const auto& detail) { return detail.first == CycleOfChest; });
    SendAnalytics(received, std::move(reported), isDoubled);
}

void LiveEventFeature::SendAnalytics(const Items& received, Value::Map details, bool isDoubled) const {
    if (!_identity.MilestoneCompleteEventName) return;
    details.emplace_back("watch_ad", isDoubled);
    TrackFlow(*_identity.MilestoneCompleteEventName, CurrencyFlowType::In, received, std::move(details));
}

/// Tells of the cycles that have ended first, then of the one that is on.
void LiveEventFeature::CheckAndShowPopup() {
    for (const CycleEnd& cycle : std::vector(Ends())) TellOfEnd(cycle);
    if (!IsOffered()) return;
    if (!IsAnnounced()) {
        auto popup = GetService<ControllerFactory>()->Create<EventAnnouncePopupController>(
            *this, _identity.AnnouncePopupAsset);
        popup->Seen = [this] { SetAnnounced(); };
        Show(std::move(popup), PopupDisplayMode::Regular,
             _identity.wantsAnAnswer ? TouchBeside::DoesNothing : TouchBeside::Closes);
    }
    if (HasNews()) ShowEventPopup();
}

/// Tells how a cycle has ended if it has something to hand over, or if no other cycle is on. The player may
/// quit before the popup is seen; then it comes at the next visit.
void LiveEventFeature::TellOfEnd(const CycleEnd& cycle) {
    if (!IsUntold(cycle)) return;
    if (!cycle.availableReward.Any() && IsActive()) return CloseCycle(cycle);
    if (!_farewells.insert(cycle.endTime).second) return;
    auto popup = GetService<ControllerFactory>()->Create<EventEndedPopupController>(
        *this, _identity.EventEndedPopup, cycle);
    popup->Closed = [this, cycle, &told = *popup] {
        _farewells.erase(cycle.endTime);
        if (told.ShownTimes() > 0) CloseCycle(cycle);
    };
    ShowInTurn(std::move(popup), PopupDisplayMode::Regular, TouchBeside::DoesNothing);
}

void LiveEventFeature::ShowInfoPopup(std::function<void()> onClose, std::function<void()> onSeen) {
    auto popup = GetService<ControllerFactory>()->Create<EventInfoPopupController>(_identity.InfoPopup);
    popup->Closed = WithinCycle(std::move(onClose));
    popup->Seen = std::move(onSeen);
    Show(std::move(popup), PopupDisplayMode::OnTopShowPrevious, TouchBeside::Closes);
}

void LiveEventFeature::ShowInfoOnce(const std::string& key, std::function<void()> next) {
    if (Remembered(key) != 0) return next();
    ShowInfoPopup(std::move(next), [this, key] { Remember(key, 1); });
}

std::function<void()> LiveEventFeature::WithinCycle(std::function<void()> next) const {
    return [this, next = std::move(next), cycle = Record().end] {
        if (next && IsActive() && Record().end == cycle) next();
    };
}

void LiveEventFeature::Show(std::shared_ptr<PopupControllerCore> popup, PopupDisplayMode mode,
                            TouchBeside touchBeside) {
    if (!IsActive()) return;
    popup->ComesOnce = true;
    popup->Listen(OnStateUpdated, [this, id = popup->Id()] {
        if (!IsActive()) GetService<PopupService>()->Close(id, PopupCloseCommand::Close);
    });
    ShowInTurn(std::move(popup), mode, touchBeside);
}

void LiveEventFeature::ShowInTurn(std::shared_ptr<PopupControllerCore> popup, PopupDisplayMode mode,
                                  TouchBeside touchBeside) {
    GetService<PopupService>()->Show(
        std::move(popup), mode,
        {.AllowedStates = {StateId::Lobby},
         .AllowedClosingByHotkey = _identity.closesEasily,
         .CloseOnBlockerClick = _identity.closesEasily || touchBeside == TouchBeside::Closes,
         .CreateBlocker = touchBeside != TouchBeside::GoesThrough});
}

LobbyProgress LiveEventFeature::TakeLobbyProgress() {
    const LobbyProgress progress = GetLobbyProgress();
    SetLobbyProgressSeen();
    return progress;
}

int LiveEventFeature::Remembered(const std::string& key) const {
    return std::max(Storage().GetInt(key + _identity.EventSuffix), 0);
}

void LiveEventFeature::Remember(const std::string& key, int value) {
    Storage().SetInt(key + _identity.EventSuffix, value);
    Storage().Save();
}

void LiveEventFeature::Forget(const std::string& key) { Storage().Delete(key + _identity.EventSuffix); }

bool LiveEventFeature::IsFirstTime(const std::string& key) {
    if (Remembered(key) != 0) return false;
    Remember(key, 1);
    return true;
}

}  // namespace vantrel
