#include "game/lobby/path/tile_meta_game_feature.h"

#include "framework/core/config_resolver.h"
#include "framework/popups/popup_service.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/lobby/path/tile_meta_game_popup.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

constexpr char PathReward[] = "tile_meta_game";

/// The path's part of the player's record.
struct TileMetaGameRecord {
    int tileMetaGameLevel = 0;  ///< up to which the player has seen it; 0 for not at all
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

int TileMetaGameConfig::MarkBetween(int told, int current) const {
    int mark = 0;
    for (int level = told + 1; level <= current; ++level) {
        const auto progress = GetProgressForLevel(level);
        if (!progress) break;
        if (progress->IsFull()) return level;
        if (progress->IsAtMark()) mark = level;
    }
    return mark;
}

const TileMetaGameConfig& TileMetaGameFeature::Config() const {
    static const TileMetaGameConfig none;
    const auto* config = Configs()->GetConfig<TileMetaGameConfig>();
    return config ? *config : none;
}

void TileMetaGameFeature::CheckAndShowPopup() {
    auto* user = GetFeature<UserStateFeature>();
    int& told = user->Part<TileMetaGameRecord>().tileMetaGameLevel;
    const int current = user->UserStateData()->currentLevel;
    // The path begins where the player stands.
    if (told == 0) told = current;
    // The game has ended in the middle of it.
    if (WaitingReward().Any()) return ShowPopup(told);
    const int mark = Config().MarkBetween(told, current);
    if (mark == 0) return;
    user->SaveTogether([&] {
        told = mark;
        const auto progress = Config().GetProgressForLevel(mark);
        if (progress->IsFull()) user->AddPendingGrant(PathReward, progress->Tier->Reward);
    });
    ShowPopup(mark);
}

void TileMetaGameFeature::ShowPopup(int level) {
    if (Config().GetProgressForLevel(level))
        GetService<PopupService>()->ShowNew<TileMetaGamePopupController>(PopupDisplayMode::Regular, level);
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

std::vector<TesterCommand> TileMetaGameFeature::Commands() {
    return {{"show_path", "N: the garden path as it is at that level",
             [this](const std::string& level) { ShowPopup(NumberIn(level)); }}};
}

}  // namespace vantrel
