#include "game/events/symbols/yin_yang_feature.h"

#include <algorithm>

#include "engine/records/json.h"
#include "engine/scene/scene.h"
#include "engine/storage/preferences.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/debugger.h"
#include "game/events/symbols/yin_yang_popup.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/inventory/base_item_feature.h"
#include "game/level/play/gameplay_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

constexpr char CachedLobbyAnimSymbols[] = "cached_animated_yy_symbols";

}  // namespace

YinYangFeature::YinYangFeature()
    : LiveEventOf({.offers = &AdPlacementsData::yinYangDash,
                   .MilestoneCompleteEventName = BIAnalyticsEvent::yy_milestone_complete,
                   .interstitial = InterstitialPlacement::RewardYinYang,
                   .avatar = AvatarRuleKind::YinYangRule,
                   .AnnouncePopupAsset = "YinYangAnnouncementPopup",
                   .InfoPopup = "YinYangInfoPopup",
                   .EventEndedPopup = "YinYangEventEndedPopup",
                   .announcementShown = "YinYangAnnouncementShown",
                   .endShown = "YinYangEventEndedShown",
                   .EventSuffix = ""},
                  &YinYangSettings::yinYangDash) {}

void YinYangFeature::Initialize() {
    auto* gameplay = GetFeature<GameplayFeature>();
    Listen(gameplay->OnLevelBuilt, [this](GameplayLevel& level) { PlaceSymbols(level); });
    Listen(gameplay->OnTilesMatched, [gameplay](const GameplayTileData& tile) {
        if (tile.IsYinYangTile()) ++gameplay->CollectedYinYangTiles;
    });
    Listen(gameplay->OnSendEgsEvent, [this, gameplay](Value::Map& properties) {
        if (gameplay->CollectedYinYangTiles == 0) return;
        properties.emplace_back("collected_yy_symbols", gameplay->CollectedYinYangTiles);
        properties.emplace_back("available_yy_symbols", _placed);
    });
    Listen(gameplay->OnLevelEnded, [this, gameplay](bool isWon) {
        if (isWon) AddCollectedSymbols(gameplay->CollectedYinYangTiles);
    });
    auto* symbols = GetFeature<YinYangItemFeature>();
    symbols->AddCollectedSymbols = [this](int64_t count) { AddCollectedSymbols(static_cast<int>(count)); };
    Listen(symbols->OnDepositComplete, [this] { OnStateUpdated.Raise(); });
}

void YinYangFeature::PlaceSymbols(GameplayLevel& level) {
    _placed = GetFeature<GameplayFeature>()->CollectedYinYangTiles = 0;
    if (!IsActive() || AreMilestonesCompleted()) return;
    std::vector<YinYangTilesAmount> amounts;
    for (const YinYangTilesGc& entry : Settings()->yinYangTilesAmount)
        amounts.push_back({entry.minNormalTiles, entry.yinYangPairs});
    Random& random = *GetService<ControllerFactory>()->GetScene().Engine().random;
    RandomTilesGenerator(GetFeature<GameplayFeature>()->Icons(), random)
        .TryGenerateYinYangTiles(level, amounts);
    for (const GameplayBoard& board : level.BoardsList)
        _placed += board.GetSpecialTilesCount(SpecialTileType::Yin);
}

YinYangEventState& YinYangFeature::State() const {
    return GetFeature<UserStateFeature>()->Part<YinYangRecord>().yinYangEvent;
}

LiveEventFeature::Cycle YinYangFeature::Record() const {
    return {State().endTime, State().doubleRewardsUsed};
}

const std::vector<MilestoneGc>& YinYangFeature::Milestones() const {
    static const std::vector<MilestoneGc> none;
    return Settings() ? Settings()->milestones : none;
}

const MilestoneGc* YinYangFeature::TryGetMilestone(int index) const {
    const auto& milestones = Milestones();
    return 0 <= index && index < static_cast<int>(milestones.size()) ? &milestones[static_cast<size_t>(index)]
                                                                     : nullptr;
}

bool YinYangFeature::IsCurrentMilestoneCompleted() const {
    const YinYangEventState& state = State();
    const MilestoneGc* milestone = TryGetMilestone(state.milestoneIndex);
    return milestone && state.collectedSymbols + state.availableSymbols >= milestone->symbolsRequired;
}

/// Does not save: that happens when a level is won, together with the number of the next one.
void YinYangFeature::AddCollectedSymbols(int count) {
    YinYangEventState& state = State();
    state.availableSymbols += count;
    state.lastCollectedSymbols = std::max(count, 0);
    if (state.availableSymbols >= 0) return;
    // More were taken back than were waiting: the rest comes off those that had counted already.
    state.collectedSymbols = std::max(state.collectedSymbols + state.availableSymbols, 0);
    state.availableSymbols = 0;
}

int YinYangFeature::CountMissingSymbols() const {
    const YinYangEventState& state = State();
    const MilestoneGc* milestone = TryGetMilestone(state.milestoneIndex);
    return milestone
               ? std::clamp(milestone->symbolsRequired - state.collectedSymbols, 0, state.availableSymbols)
               : 0;
}

bool YinYangFeature::UpdateEventProgress(const PackageViewV2* from, std::function<void()> onReceived) {
    if (!IsActive() || AreMilestonesCompleted()) return false;
    YinYangEventState& state = State();
    const bool isCompleted = IsCurrentMilestoneCompleted();
    const auto move = [&] {
        state.collectedSymbols += std::exchange(state.availableSymbols, 0);
        if (!isCompleted) return;
        // What is over counts for the next step, also when this one has been made smaller meanwhile.
        state.availableSymbols =
            std::exchange(state.collectedSymbols, 0) - TryGetMilestone(state.milestoneIndex)->symbolsRequired;
        ++state.milestoneIndex;
    };
    if (isCompleted) {
        TryDepositRewardWithDoubleOption(FromGameContentItems(TryGetMilestone(state.milestoneIndex)->reward),
                                         from, move, std::move(onReceived));
    } else {
        GetFeature<UserStateFeature>()->SaveTogether(move);
    }
    OnStateUpdated.Raise();
    return isCompleted;
}

std::vector<MilestoneReward> YinYangFeature::Track() const {
    std::vector<MilestoneReward> track;
    for (const MilestoneGc& milestone : Milestones())
        track.push_back({milestone.reward, milestone.rewardImageName});
    return track;
}

/// Counts all waiting symbols into the current milestone. Those left over are lost.
CycleEnd YinYangFeature::HowItEnds() const {
    const YinYangEventState& state = State();
    CycleEnd end{.isWorthTelling = state.milestoneIndex + state.collectedSymbols + state.availableSymbols > 0,
                 .track = Track(),
                 .reached = state.milestoneIndex};
    if (IsCurrentMilestoneCompleted()) {
        end.availableReward = FromGameContentItems(end.track[static_cast<size_t>(end.reached++)].reward);
        end.details = DetailsOfReward();
    }
    return end;
}

void YinYangFeature::CheckSettings() { CheckSteps(&YinYangEventGameContent::milestones); }

Value::Map YinYangFeature::DetailsOfReward() const {
    return {{"milestone_number", State().milestoneIndex + 1}};
}

/// Symbols that came between the cycles wait for this one, so the lobby shows them as new.
void YinYangFeature::BeginCycle() { Storage().Delete(CachedLobbyAnimSymbols); }

void YinYangFeature::ForceCompleteEvent() {
    if (!IsActive()) return Debugger::LogError("failed to get event day");
    Debugger::Log("Yin Yang Remaining time: ", std::to_string(GetRemainingTime()) + " s");
    EndCycle();
}

void YinYangFeature::ShowEventPopup(PopupDisplayMode mode) {
    Show(GetService<ControllerFactory>()->Create<YinYangPopupController>(), mode, TouchBeside::Closes);
}

YinYangFeature::LobbyAnimatedSymbols YinYangFeature::SymbolsSeenInLobby() const {
    LobbyAnimatedSymbols seen;
    FromSaved(Storage().GetText(CachedLobbyAnimSymbols), seen);
    return seen;
}

void YinYangFeature::SetLobbyProgressSeen() {
    const YinYangEventState& state = State();
    const int now = state.collectedSymbols + state.availableSymbols;
    LobbyAnimatedSymbols seen = SymbolsSeenInLobby();
    const int* known = seen.Find(state.milestoneIndex);
    if (AreMilestonesCompleted() || (known && *known == now)) return;
    seen[state.milestoneIndex] = now;
    Storage().SetText(CachedLobbyAnimSymbols, ToJson(seen));
    Storage().Save();
}

LobbyProgress YinYangFeature::GetLobbyProgress() const {
    const YinYangEventState& state = State();
    const MilestoneGc* milestone = TryGetMilestone(state.milestoneIndex);
    if (!milestone) return {1, 1, 0, ""};
    LobbyAnimatedSymbols seen = SymbolsSeenInLobby();
    const int now = state.collectedSymbols + state.availableSymbols;
    const int* known = seen.Find(state.milestoneIndex);
    // Only waiting symbols are new in the lobby: the player has seen in the popup how the others were
    // counted.
    const int gained = std::clamp(known ? now - *known : now, 0, state.availableSymbols);
    const auto part = [milestone](int symbols) {
        return std::min(static_cast<float>(symbols) / static_cast<float>(milestone->symbolsRequired), 1.0f);
    };
    return {part(now - gained), part(now), gained, ""};
}

std::optional<MilestoneProgressData> YinYangFeature::TryGetMilestoneProgress() const {
    if (!IsActive()) return std::nullopt;
    const YinYangEventState& state = State();
    int symbols = state.collectedSymbols + state.availableSymbols - state.lastCollectedSymbols;
    for (int i = state.milestoneIndex; const MilestoneGc* milestone = TryGetMilestone(i); ++i) {
        if (symbols < milestone->symbolsRequired) {
            return MilestoneProgressData{.Icon = "yin_yang",
                                         .Current = symbols,
                                         .Target = milestone->symbolsRequired,
                                         .Update = state.lastCollectedSymbols,
                                         .Reward = FromGameContentItems(milestone->reward)};
        }
        symbols -= milestone->symbolsRequired;
    }
    return std::nullopt;
}

std::vector<TesterCommand> YinYangFeature::Commands() {
    return {{"add_yy", "N: that many symbols more",
             [this](const std::string& amount) {
                 AddCollectedSymbols(std::atoi(amount.c_str()));  // none for what is no number
                 GetFeature<UserStateFeature>()->SaveUserData();
                 OnStateUpdated.Raise();
             }},
            {"complete_yy", "ends the cycle", [this](const std::string&) { ForceCompleteEvent(); }}};
}

}  // namespace vantrel
