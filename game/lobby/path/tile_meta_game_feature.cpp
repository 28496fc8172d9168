#include "game/lobby/path/tile_meta_game_feature.h"

#include "framework/core/config_resolver.h"
#include "framework/popups/popup_service.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/level/play/gameplay_feature.h"
#include "game/lobby/path/tile_meta_game_popup.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

constexpr char PathReward[] = "tile_meta_game";

/// The path's part of the player's record.
struct TileMetaGameRecord {
    int tileMetaGameLevel = 0;  ///< where a lantern was lit that the player has yet to see
};
BOOST_DESCRIBE_STRUCT(TileMetaGameRecord, (), (tileMetaGameLevel))

}  // namespace

std::optional<TileMetaGameProgress> TileMetaGameConfig::GetProgressForLevel(int level) const {
    int before = 0;
    for (const TileMetaGameTier& tier : _tiers) {
        if (level <= before + tier.TotalLevelsRequired()) return TileMetaGameProgress{&tier, level - before};
        before += tier.TotalLevelsRequired();
    }
    const int length = _fallbackTier.TotalLevelsRequired();
    if (!_allowFallbackTier || length <= 0) return std::nullopt;
    return TileMetaGameProgress{&_fallbackTier, (level - before - 1) % length + 1};
}

const TileMetaGameConfig& TileMetaGameFeature::Config() const {
    return Configs()->GetConfigOrUsual<TileMetaGameConfig>();
}

void TileMetaGameFeature::Initialize() {
    auto* gameplay = GetFeature<GameplayFeature>();
    // Saved by whoever has won the level, together with the next one.
    Listen(gameplay->OnLevelEnded, [this, gameplay](bool isWon) {
        if (isWon) OnLevelReached(gameplay->CurrentLevel() + 1);
    });
}

void TileMetaGameFeature::OnLevelReached(int level) {
    const auto progress = Config().GetProgressForLevel(level);
    if (!progress || !progress->IsAtMark()) return;
    auto* user = GetFeature<UserStateFeature>();
    if (progress->IsFull() && progress->Tier->Reward.Any())
        user->AddPendingGrant(PathReward, progress->Tier->Reward);
    else if (WaitingReward().Any())
        return;  // the full stretch before is still to be seen
    user->Part<TileMetaGameRecord>().tileMetaGameLevel = level;
}

void TileMetaGameFeature::CheckAndShowPopup() {
    const int reached = GetFeature<UserStateFeature>()->Part<TileMetaGameRecord>().tileMetaGameLevel;
    if (reached > 0 && Config().GetProgressForLevel(reached)) {
        ShowPopup(reached);
    } else {  // the game may have ended before the player took it
        ShowRewardPopup(PopupDisplayMode::Regular);
    }
}

void TileMetaGameFeature::ShowRewardPopup(PopupDisplayMode mode) {
    if (WaitingReward().Any()) GetService<PopupService>()->ShowNew<TileMetaGameRewardPopupController>(mode);
}

void TileMetaGameFeature::ShowPopup(int level) {
    if (!Config().GetProgressForLevel(level)) return;
    auto& path =
        GetService<PopupService>()->ShowNew<TileMetaGamePopupController>(PopupDisplayMode::Regular, level);
    path.Seen = [this] {
        auto* user = GetFeature<UserStateFeature>();
        user->Part<TileMetaGameRecord>().tileMetaGameLevel = 0;
        user->SaveUserData();
    };
    // Whoever does not wait for the last stone gets the present all the same, before other popups that wait.
    path.Closed = [this, &path] {
        if (path.ShownTimes() > 0) ShowRewardPopup(PopupDisplayMode::OnTopShowPrevious);
    };
}

Items TileMetaGameFeature::WaitingReward() const {
    const auto& grants = GetFeature<UserStateFeature>()->UserStateData()->pendingGrants;
    const auto reward = std::ranges::find(grants, PathReward, &PendingGrant::id);
    return reward == grants.end() ? Items() : reward->items;
}

void TileMetaGameFeature::DepositReward() {
    auto* user = GetFeature<UserStateFeature>();
    user->SaveTogether([&] {
        if (const auto reward = user->TakePendingGrant(PathReward))
            GetService<InventoryService>()->Deposit(*reward);
    });
}

void TileMetaGameFeature::DoubleReward() {
    auto* user = GetFeature<UserStateFeature>();
    user->SaveTogether([user] { user->DoublePendingGrant(PathReward); });
}

std::vector<TesterCommand> TileMetaGameFeature::Commands() {
    return {{"show_path", "N: the garden path as it is at that level",
             [this](const std::string& level) { ShowPopup(NumberIn(level)); }}};
}

}  // namespace vantrel
