#include "game/events/collector/the_collector_feature.h"

#include <algorithm>

#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "framework/controllers/controller_factory.h"
#include "framework/flow/timer_service.h"
#include "game/events/collector/the_collector_popup.h"
#include "game/goods/ads/ads_records.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/level/play/gameplay_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

TheCollectorFeature::TheCollectorFeature()
    : LiveEventOf({.offers = &AdPlacementsData::theCollector,
                   .MilestoneCompleteEventName = BIAnalyticsEvent::the_collector_milestone,
                   .interstitial = InterstitialPlacement::RewardCollector,
                   .avatar = AvatarRuleKind::TheCollectorRule,
                   .AnnouncePopupAsset = "TheCollectorAnnouncePopup",
                   .InfoPopup = "TheCollectorInfoPopup",
                   .announcementShown = "",
                   .EventSuffix = "",
                   .closesEasily = true},
                  &TheCollectorSettings::theCollector) {}

void TheCollectorFeature::Initialize() {
    auto* gameplay = GetFeature<GameplayFeature>();
    gameplay->ChooseCollectorTile = [this] { return GetCurrentTile(); };
    Listen(gameplay->OnLevelBuilt, [this](GameplayLevel&) { _theCollectorCollectedAmount = 0; });
    Listen(gameplay->OnTilesMatched, [this](const GameplayTileData& tile) {
        if (Collects(tile)) _theCollectorCollectedAmount += 3;
    });
    const auto addKeys = [this](Value::Map& properties) {
        properties.emplace_back("is_collector_active", IsActive());
        if (!IsActive()) return;
        const auto& data = TheCollectorData();
        properties.emplace_back("collector_tiles_collected", std::to_string(data.collectedAmount) + " / " +
                                                                 std::to_string(CurrentTier().collectAmount));
        properties.emplace_back("milestone_id", data.tierIndex);
    };
    Listen(gameplay->OnSendPlayEvent, addKeys);
    Listen(gameplay->OnSendEgsEvent, addKeys);
    Listen(gameplay->OnLevelEnding, [this](bool isWon) {
        const int matched = std::exchange(_theCollectorCollectedAmount, 0);
        const int before = TheCollectorData().collectedAmount;
        if (isWon) AddCollectedTiles(matched);
        _addedByLastLevel = TheCollectorData().collectedAmount - before;
    });
}

/// Whether a matched tile counts. A joker has taken the icon of the tiles that it has joined.
bool TheCollectorFeature::Collects(const GameplayTileData& tile) const {
    const auto wanted = GetCurrentTile();
    const bool showsIcon = tile.IsPlain() || tile.SpecialTileType == SpecialTileType::Joker;
    return wanted && showsIcon && tile.TileType == wanted->Type;
}

std::string TheCollectorFeature::EffectOf(const GameplayTileData& matched) const {
    return Collects(matched) ? "collector" : "";
}

void TheCollectorFeature::Dispose() {
    LiveEventOf::Dispose();
    TimerService::StopTimer(_tierTimer);
}

vantrel::TheCollectorData& TheCollectorFeature::TheCollectorData() const {
    return GetFeature<UserStateFeature>()->Part<TheCollectorRecord>().theCollectorData;
}

LiveEventFeature::Cycle TheCollectorFeature::Record() const {
    return {TheCollectorData().featureExpiresAt, TheCollectorData().doubleRewardsUsed};
}

std::vector<StoredTime> TheCollectorFeature::StoredTimes() {
    return {{.name = "collector", .time = TheCollectorData().endsAt}};
}

/// The tier that is on. The server may have shortened the list since.
const TheCollectorTierData& TheCollectorFeature::CurrentTier() const {
    static const TheCollectorTierData none{.collectAmount = 1};
    if (!HasMilestones()) return none;
    const auto& tiers = Settings()->tiers;
    return tiers[static_cast<size_t>(std::max(TheCollectorData().tierIndex, 0)) % tiers.size()];
}

bool TheCollectorFeature::Complete() const {
    return HasMilestones() && TheCollectorData().tierIndex >= 0 &&
           TheCollectorData().collectedAmount >= CurrentTier().collectAmount;
}

int64_t TheCollectorFeature::GetExpiresAtTime() const {
    return std::min(DateTimeUtils::SecondsLeft(TheCollectorData().endsAt), GetRemainingTime());
}

std::optional<TileTypeImagePair> TheCollectorFeature::GetCurrentTile() const {
    if (!IsActive()) return std::nullopt;
    const auto& tiles = GetFeature<GameplayFeature>()->Icons().tileIconScenePairs;
    const auto found = std::ranges::find_if(tiles, [this](const TileTypeImagePair& tile) {
        return tile.Sprite == TheCollectorData().tileSpriteName;
    });
    return found == tiles.end() ? std::nullopt : std::optional(*found);
}

/// Begins the next tier when the time is up, unless the reward of this one waits.
void TheCollectorFeature::CheckEventSchedule() {
    TimerService::StopTimer(std::exchange(_tierTimer, nullptr));
    const bool hasIcons = !GetFeature<GameplayFeature>()->Icons().tileIconScenePairs.empty();
    if (!IsActive() || Complete() || !hasIcons) return;
    if (GetExpiresAtTime() <= 0 || !GetCurrentTile()) return ResetTile();
    _tierTimer = GetService<TimerService>()->StartTimer(
        static_cast<float>(GetExpiresAtTime()), [this] { CheckEventSchedule(); },
        {.timeMode = TimerService::TimeMode::RealTime, .onTick = {}});
}

void TheCollectorFeature::ResetTile() {
    GetFeature<UserStateFeature>()->SaveTogether([this] { NextTier(); });
    CheckEventSchedule();
    OnStateUpdated.Raise();
}

void TheCollectorFeature::NextTier() {
    _collectedTiles = _addedByLastLevel = _theCollectorCollectedAmount = 0;
    auto& data = TheCollectorData();
    data.collectedAmount = data.lastCollectAmount = 0;
    if (!HasMilestones()) return;
    data.tierIndex = (data.tierIndex + 1) % static_cast<int>(Settings()->tiers.size());
    constexpr int64_t minute = 60'000;
    data.endsAt = ToUnixMs(DateTimeUtils::GetUtcNow()) + CurrentTier().durationInMin * minute;
    data.tileSpriteName = ChooseTile();
}

/// Chooses a tile of the player's garden, but never the same twice in a row.
std::string TheCollectorFeature::ChooseTile() const {
    const auto* gameplay = GetFeature<GameplayFeature>();
    const auto& scenes = GetFeature<UserStateFeature>()->UserStateData()->scenes;
    std::vector<TileTypeImagePair> tiles =
        gameplay->Icons().GetTilesForScene(scenes.empty() ? 1 : scenes.back().sceneId);
    if (tiles.size() < 2) tiles = gameplay->Icons().tileIconScenePairs;
    std::erase_if(tiles, [this](const TileTypeImagePair& tile) {
        return tile.Sprite == TheCollectorData().tileSpriteName;
    });
    if (tiles.empty()) return TheCollectorData().tileSpriteName;
    Random& random = *GetService<ControllerFactory>()->GetScene().Engine().random;
    return random.GetRandom(tiles).Sprite;
}

/// Does not save: that happens when a level is won, together with the number of the next one.
void TheCollectorFeature::AddCollectedTiles(int amount) {
    if (amount <= 0 || !IsActive() || Complete()) return;
    auto& data = TheCollectorData();
    const int added = std::min(amount, CurrentTier().collectAmount - data.collectedAmount);
    data.collectedAmount += added;
    data.lastCollectAmount = added;
    _collectedTiles += added;
}

void TheCollectorFeature::ClaimReward(const PackageViewV2* from, std::function<void()> onReceived) {
    if (!IsActive() || !Complete()) return;
    TryDepositRewardWithDoubleOption(
        FromGameContentItem(CurrentTier().reward), from, [this] { NextTier(); }, std::move(onReceived));
    CheckEventSchedule();
    OnStateUpdated.Raise();
}

void TheCollectorFeature::ResetLastCollectedAmount() {
    if (std::exchange(TheCollectorData().lastCollectAmount, 0) != 0)
        GetFeature<UserStateFeature>()->SaveUserData();
}

void TheCollectorFeature::SetFirstTimeInfoShown() {
    TheCollectorData().firstTimeInfoShown = true;
    GetFeature<UserStateFeature>()->SaveUserData();
}

bool TheCollectorFeature::IsAnnounced() const { return TheCollectorData().announced; }

void TheCollectorFeature::SetAnnounced() {
    TheCollectorData().announced = true;
    GetFeature<UserStateFeature>()->SaveUserData();
}

void TheCollectorFeature::CheckSettings() { CheckSteps(&TheCollectorGameContent::tiers); }

Value::Map TheCollectorFeature::DetailsOfReward() const {
    return {{"milestone_id", TheCollectorData().tierIndex}};
}

void TheCollectorFeature::ShowEventPopup(PopupDisplayMode mode) {
    Show(GetService<ControllerFactory>()->Create<TheCollectorPopupController>(), mode, TouchBeside::Closes);
}

LobbyProgress TheCollectorFeature::GetLobbyProgress() const {
    const int now = TheCollectorData().collectedAmount;
    const auto all = static_cast<float>(CurrentTier().collectAmount);
    return {static_cast<float>(now - _collectedTiles) / all, static_cast<float>(now) / all, _collectedTiles,
            TheCollectorData().tileSpriteName};
}

std::optional<MilestoneProgressData> TheCollectorFeature::TryGetMilestoneProgress() const {
    if (!IsActive()) return std::nullopt;
    return MilestoneProgressData{.Icon = TheCollectorData().tileSpriteName,
                                 .Current = TheCollectorData().collectedAmount - _addedByLastLevel,
                                 .Target = CurrentTier().collectAmount,
                                 .Update = _addedByLastLevel,
                                 .Reward = FromGameContentItem(CurrentTier().reward)};
}

std::vector<TesterCommand> TheCollectorFeature::Commands() {
    return {{"add_collector", "N: the collector has that many tiles more",
             [this](const std::string& amount) {
                 AddCollectedTiles(NumberIn(amount));
                 GetFeature<UserStateFeature>()->SaveUserData();
                 OnStateUpdated.Raise();
             }},
            {"reset_collector", "he wants another tile", [this](const std::string&) { ResetTile(); }}};
}

}  // namespace vantrel
