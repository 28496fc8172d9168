#include "game/lobby/quest/meta_quest_feature.h"

#include <algorithm>

#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/debugger.h"
#include "framework/flow/timer_service.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/ads/daily_limit.h"
#include "game/goods/chest/chest_item_feature.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/progress/level_feature.h"
#include "game/lobby/onboarding/lobby_hints_feature.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

constexpr TimerService::TimeMode RealTime = TimerService::TimeMode::RealTime;

}  // namespace

bool HasGoldenTiles(const LevelData& level) {
    return std::ranges::any_of(level.BoardsList, [](const SingleBoard& board) {
        return board.GoldenTilesCount > 0 || std::ranges::any_of(board.TilesList, [](const TileData& tile) {
                   return tile.SpecialTileType == SpecialTileType::Water ||
                          tile.HasSpecialTileEffect(SpecialTileEffect::Water);
               });
    });
}

void MetaQuestFeature::Initialize() {
    auto* gameplay = GetFeature<GameplayFeature>();
    Listen(gameplay->OnLevelPrepared,
           [this, gameplay](GameplayLevel&) { gameplay->IsWaterEnabled = IsAvailable(); });
    // Saved by whoever has won the level, together with the next one.
    Listen(gameplay->OnLevelEnded, [this, gameplay](bool isWon) {
        if (isWon) AddCollectedTiles(gameplay->CollectedWaterTiles);
    });
    Listen(gameplay->OnSendEgsEvent, [this, gameplay](Value::Map& properties) {
        if (!IsActiveQuest()) return;
        properties.emplace_back("collected_water_tiles", gameplay->CollectedWaterTiles);
        properties.emplace_back("required_water_tiles", TryGetCurrentQuest()->_tilesNeeded);
    });
    Listen(GetFeature<LevelFeature>()->OnLevelLoaded, [this](const LevelConfig&) {
        if (!IsActiveQuest()) TryStartNextMetaQuestForCurrentLevel();
    });
}

void MetaQuestFeature::Dispose() {
    BaseFeature::Dispose();
    for (const auto& timer : {_questTimer, _successorTimer}) TimerService::StopTimer(timer);
    _contentCycle.Stop();
}

void MetaQuestFeature::FetchQuestData(Done onComplete) {
    GetService<AssetBundlesService>()->LoadRecord<MetaQuestConfig>(
        "config", "MetaQuestConfig", "", [this, onComplete](const ResultOf<MetaQuestConfig>& config) {
            if (config.Failed()) Debugger::LogError("Failed to load meta quest config!", config.ToString());
            for (const MetaQuestData& quest : config.Data._quests) Bind(quest);
            OnNextUpdateFetched();
            UpdateQuestProgress();
            // Without a quest, the next one begins with the level, which is loaded later on.
            StartQuestTimer();
            Report(onComplete, config);
        });
}

/// What the server says of a quest counts more than what the game has brought along, but for a reward that
/// only a newer game knows.
void MetaQuestFeature::Bind(MetaQuestData quest) {
    const auto* content = GetFeature<GameContentFeature>()->Settings(&MetaQuestSettings::waterTileQuest);
    const auto index = static_cast<size_t>(quest._id - 1);
    if (content && index < content->tiers.size()) {
        const WaterTileQuestTier& tier = content->tiers[index];
        if (tier.requiredWaterTiles > 0) quest._tilesNeeded = tier.requiredWaterTiles;
        if (!tier.reward.empty()) quest._reward = KnownOr(tier.reward, quest._reward);
    }
    _quests.insert_or_assign(quest._id, std::move(quest));
}

/// Asks the server for new settings when the current ones end.
void MetaQuestFeature::OnNextUpdateFetched() {
    _contentCycle.Follow(&MetaQuestSettings::waterTileQuest, *GetFeature<GameContentFeature>(),
                         *GetService<TimerService>(), [this] { OnNextUpdateFetched(); });
}

bool MetaQuestFeature::IsAvailable() const {
    return GetFeature<GameContentFeature>()->IsOpen(&MetaQuestSettings::waterTileQuest);
}

const MetaQuestState& MetaQuestFeature::State() const {
    static const MetaQuestState none;
    const auto* user = GetFeature<UserStateFeature>()->UserStateData();
    return user ? user->Part<MetaQuestRecord>().quest : none;
}

const MetaQuestData* MetaQuestFeature::TryGetCurrentQuest() const {
    const auto found = _quests.find(State().questId);
    return State().startTime == 0 || found == _quests.end() ? nullptr : &found->second;
}

int64_t MetaQuestFeature::SecondsLeft() const {
    const MetaQuestData* quest = TryGetCurrentQuest();
    if (!quest) return 0;
    const std::chrono::milliseconds passed(DateTimeUtils::GenerateRelativeTimestamp() -
                                           FromTicks(State().startTime));
    return quest->_timer.TotalSeconds() - std::chrono::floor<std::chrono::seconds>(passed).count();
}

bool MetaQuestFeature::IsActiveQuest() const { return SecondsLeft() > 0; }

void MetaQuestFeature::AddCollectedTiles(int count) {
    if (auto* user = GetFeature<UserStateFeature>()->UserStateData())
        user->Part<MetaQuestRecord>().quest.availableWaterTiles += count;
}

std::vector<StoredTime> MetaQuestFeature::StoredTimes() {
    return {{.name = "water_quest",
             .time = GetFeature<UserStateFeature>()->Part<MetaQuestRecord>().quest.startTime,
             .longest = std::chrono::hours(0),
             .kind = StoredTime::Kind::Ticks}};
}

std::vector<TesterCommand> MetaQuestFeature::Commands() {
    return {
        {"add_water", "N: that many water tiles for the quest that is on", [this](const std::string& count) {
             if (!IsActiveQuest()) return;
             AddCollectedTiles(NumberIn(count));
             UpdateQuestProgress();
             OnStartNewQuest.Raise();  // the lobby may show it at this moment
         }}};
}

void MetaQuestFeature::BringCollectedTiles(std::function<void()> onComplete) {
    const auto count = [this, onComplete = std::move(onComplete)] {
        const Items reward = UpdateQuestProgress();
        reward.Any() && FlyReward ? FlyReward(reward, onComplete) : onComplete();
    };
    // Beginners are about to be led into the garden: their tiles count without a show.
    const bool isShown = !GetFeature<LobbyHintsFeature>()->IsSceneUpgradeTooltipAvailable() &&
                         CollectedTiles() > 0 && TryGetCurrentQuest() && FlyCollectedTiles;
    isShown ? FlyCollectedTiles(count) : count();
}

/// Also late tiles count, until the next quest begins. What was too much for one quest may fill the next.
Items MetaQuestFeature::UpdateQuestProgress() {
    const MetaQuestData* quest = TryGetCurrentQuest();
    if (!quest || _isQuestCompleted) return {};
    if (CollectedTiles() == 0 && State().collectedTiles < quest->_tilesNeeded) return {};
    Items reward;
    auto* user = GetFeature<UserStateFeature>();
    user->SaveTogether([&] {
        MetaQuestState& state = user->Part<MetaQuestRecord>().quest;
        state.collectedTiles += std::exchange(state.availableWaterTiles, 0);
        if (state.collectedTiles < quest->_tilesNeeded) return;
        _isQuestCompleted = true;
        const int left = state.collectedTiles - quest->_tilesNeeded;
        state.startTime = state.collectedTiles = 0;
        StartNextMetaQuest(left);
        reward = DepositReward(*quest);
    });
    if (!_isQuestCompleted) return {};
    constexpr float timeToSeeIt = 1;
    _successorTimer = GetService<TimerService>()->StartTimer(timeToSeeIt,
                                                             [this] {
                                                                 _isQuestCompleted = false;
                                                                 OnStartNewQuest.Raise();
                                                             },
                                                             {.timeMode = RealTime, .onTick = {}});
    return reward;
}

void MetaQuestFeature::StartNextMetaQuest(int initialTiles) {
    int id = State().questId + 1;
    const int count = static_cast<int>(_quests.size());
    // Whoever has done them all gets any of them again.
    if (id > count) id = GetService<ControllerFactory>()->GetScene().Engine().random->Range(1, count + 1);
    if (!_quests.contains(id)) return;
    MetaQuestState& state = GetFeature<UserStateFeature>()->Part<MetaQuestRecord>().quest;
    state = {.questId = id,
             .collectedTiles = initialTiles,
             .startTime = ToTicks(DateTimeUtils::GenerateRelativeTimestamp()),
             .lastDoubleRewardTime = state.lastDoubleRewardTime,
             .doubleRewardsUsed = state.doubleRewardsUsed};
    StartQuestTimer();
}

void MetaQuestFeature::TryStartNextMetaQuestForCurrentLevel() {
    const LevelConfig* level = GetFeature<LevelFeature>()->CurrentLevelConfig();
    if (level && IsAvailable() && HasGoldenTiles(level->LevelData)) {
        // What was won in time, or just after it, may complete the old one.
        UpdateQuestProgress();
        if (!IsActiveQuest()) GetFeature<UserStateFeature>()->SaveTogether([this] { StartNextMetaQuest(0); });
    }
    OnStartNewQuest.Raise();
}

void MetaQuestFeature::StartQuestTimer() {
    TimerService::StopTimer(std::exchange(_questTimer, nullptr));
    if (!IsActiveQuest()) return;
    _questTimer = GetService<TimerService>()->StartTimer(static_cast<float>(SecondsLeft()),
                                                         [this] { TryStartNextMetaQuestForCurrentLevel(); },
                                                         {.timeMode = RealTime, .onTick = {}});
}

Items MetaQuestFeature::DepositReward(const MetaQuestData& quest) {
    const bool hasChest = quest._reward.HasChest();
    if (hasChest) {
        auto* chests = GetFeature<ChestItemFeature>();
        if (CanDoubleReward()) chests->ActivateDoubleRewardForTheNextChest();
        chests->SetGiverOfTheNextChest(*this, quest._id);
    } else {
        SendAnalytics(quest._id, false, quest._reward);
    }
    GetService<InventoryService>()->Deposit(quest._reward);
    return hasChest ? Items() : quest._reward;
}

void MetaQuestFeature::SendAnalytics(const Value& questId, bool isAdWatched, const Items& reward) const {
    TrackFlow(BIAnalyticsEvent::watertile_completed, CurrencyFlowType::In, reward,
              {{"quest_id", questId}, {"watch_ad", isAdWatched}});
}

void MetaQuestFeature::OnChestDoubled(const Value&) {
    ++GetFeature<UserStateFeature>()->Part<MetaQuestRecord>().quest.doubleRewardsUsed;
}

void MetaQuestFeature::OnChestReceived(const ChestItem& chest, const Value& questId, bool isDoubled) {
    Items received;
    received._chests = {chest};
    SendAnalytics(questId, isDoubled, received);
    // Not while the reward still flies.
    GetFeature<ChestItemFeature>()->WhenAllAreOpened(
        [this] { GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::RewardWaterTiles); });
}

bool MetaQuestFeature::CanDoubleReward() {
    const auto* content = GetFeature<GameContentFeature>()->Settings(&MetaQuestSettings::waterTileQuest);
    MetaQuestState& state = GetFeature<UserStateFeature>()->Part<MetaQuestRecord>().quest;
    return content && GetFeature<AdsFeature>()->Offers().waterTileQuest.doubleRewards &&
           IsLeftToday(state.lastDoubleRewardTime, state.doubleRewardsUsed,
                       content->adSettings.maxDoubleRewardsPerDay);
}

std::optional<MilestoneProgressData> MetaQuestFeature::TryGetMilestoneProgress() const {
    const MetaQuestData* quest = TryGetCurrentQuest();
    if (!quest || !IsAvailable() || _isQuestCompleted) return std::nullopt;
    // The level that has unlocked it had no water yet.
    const auto* content = GetFeature<GameContentFeature>();
    if (GetFeature<LevelFeature>()->CurrentLevel() <=
        content->Settings(&MetaQuestSettings::waterTileQuest)->unlockLevel)
        return std::nullopt;
    return MilestoneProgressData{.Icon = "water_drop",
                                 .Current = State().collectedTiles,
                                 .Target = quest->_tilesNeeded,
                                 .Update = CollectedTiles(),
                                 .Reward = quest->_reward};
}

}  // namespace vantrel
