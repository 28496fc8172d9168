#include "game/level/builder/level_builder_feature.h"

#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "framework/controllers/controller_factory.h"
#include "framework/popups/popup_service.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/power_up_features.h"
#include "game/ground/states/state_ids.h"
#include "game/level/builder/leave_popup.h"
#include "game/level/play/ftue_records.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/play/power_ups_feature.h"
#include "game/level/progress/level_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

bool AddYinYangTiles(LevelData& level, Random& random) {
    constexpr size_t count = 6;  // so that all others still come in threes
    for (SingleBoard& board : level.BoardsList) {
        std::vector<TileData*> plain;
        for (TileData& tile : board.TilesList) {
            if (tile.SpecialTileType == SpecialTileType::Undefined && tile.SpecialEffects.empty() &&
                !tile.Stacked && !tile.IsBigTile() && tile.IconIndex == 0)
                plain.push_back(&tile);
        }
        // Some plain tiles will still be made golden or switching ones.
        const auto wanted = static_cast<size_t>(board.GoldenTilesCount + board.SwitchingTilesCount);
        if (plain.size() <= count + wanted) continue;
        random.ChangePlaces(plain);
        for (size_t i = 0; i < count; ++i)
            plain[i]->SpecialTileType = i % 2 == 0 ? SpecialTileType::Yin : SpecialTileType::Yang;
        return true;
    }
    return false;
}

void LevelBuilderFeature::SetTestLevel(LevelData level, GameType gameType, bool isYinYang) {
    _level = std::move(level);
    _gameType = gameType;
    _isYinYang = isYinYang && gameType == GameType::Default;
    _isTestMode = true;
    auto* gameplay = GetFeature<GameplayFeature>();
    gameplay->SetMode(gameType, this);
    if (gameType == GameType::Default) gameplay->SetMode(GameType::CoinRush, this);  // which some of them are
}

void LevelBuilderFeature::GoToTestLevel() {
    EquipPlayer();
    GetFeature<GameplayFeature>()->GoToGameplay(_gameType);
}

void LevelBuilderFeature::LoadLevel(LevelLoaded onLoaded) {
    LevelData level = _level;
    if (_isYinYang && !IsCoinRush())
        AddYinYangTiles(level, *GetService<ControllerFactory>()->GetScene().Engine().random);
    onLoaded(&level);
}

void LevelBuilderFeature::PlayNeighbour(int direction) {
    if (auto level = FindNeighbour ? FindNeighbour(direction) : std::nullopt) _level = std::move(*level);
    GetFeature<GameplayFeature>()->PlayCurrentLevel();
}

void LevelBuilderFeature::EquipPlayer() {
    constexpr int experienced = 30;  // levels
    constexpr int64_t day = 24 * 60;
    auto* user = GetFeature<UserStateFeature>();
    user->SaveTogether([&] {
        GetFeature<LevelFeature>()->SetLevel(experienced);
        std::vector<int>& explained = user->Part<FTUERecord>().ftueData.unlockMechanicsPopup;
        explained.clear();
        for (const auto& kind : static_cast<const EnumInfo&>(TypeOf<SpecialTileType>()).names)
            explained.push_back(static_cast<int>(kind.value));
        for (const PowerUpKind& powerUp : PowerUps)
            GetFeature<PowerUpsFeature>()->SetPowerUpUnlocked(powerUp.type);
        Items items;
        items._infiniteLives = items._infiniteUndoPowerUps = items._infiniteShufflePowerUps =
            items._infiniteThreeOutPowerUps = {{day}};
        items._jokerPowerUps = {{10}};  // there are no infinite ones
        GetService<InventoryService>()->Deposit(items);
    });
}

void LevelBuilderFeature::ShowPopup(std::string title, bool showClose, bool showContinue) {
    GetService<PopupService>()->ShowNew<LeavePopupController>(
        PopupDisplayMode::Regular,
        {.AllowedStates = {StateId::Gameplay}, .AllowedClosingByHotkey = false, .CloseOnBlockerClick = false},
        *this, std::move(title), showClose, showContinue);
}

std::function<void()> LevelBuilderFeature::OnWon() {
    return [this] { ShowPopup("Well done!", false, false); };
}

void LevelBuilderFeature::OnStopped(size_t, StoppedBy by) {
    ShowPopup(by == StoppedBy::Time   ? "Time is up"
              : by == StoppedBy::Bomb ? "A bomb went off"
                                      : "No more room",
              false, _gameType == GameType::Default && !IsCoinRush());
}

void LeavePopupController::OnViewLoaded() {
    LeavePopupView& view = *View();
    view._titleText->Translate(_title);
    view._closeButton->Object().SetActive(_showClose);
    view._continueButton->Object().SetActive(_showContinue);
    view._otherLevels->SetActive(!_showContinue);
    const auto closeFor = [this](ExtendedButton& button, std::function<void()> then) {
        Listen(&button, [this, then] {
            Closed = then;
            View()->Close();
        });
    };
    auto* gameplay = GetFeature<GameplayFeature>();
    closeFor(*view._restartButton, [gameplay] { gameplay->PlayCurrentLevel(); });
    closeFor(*view._continueButton, [gameplay] { gameplay->ContinuePlayOnPrice(); });
    closeFor(*view._playPreviousLevelButton,
             [builder = &_levelBuilderFeature] { builder->PlayNeighbour(-1); });
    closeFor(*view._playNextLevelButton, [builder = &_levelBuilderFeature] { builder->PlayNeighbour(1); });
    closeFor(*view._leaveButton, [builder = &_levelBuilderFeature] { builder->OnLeave.Raise(); });
}

}  // namespace vantrel
