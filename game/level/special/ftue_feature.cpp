#include "game/level/special/ftue_feature.h"

#include <algorithm>

#include "engine/views/view_files.h"
#include "framework/core/enum_names.h"
#include "framework/flow/mono_service.h"
#include "framework/overlays/tooltip_service.h"
#include "framework/popups/popup_service.h"
#include "framework/ui/localized_text.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/special/barrier_and_bomb_controller.h"
#include "game/level/special/carrier_controller.h"
#include "game/level/special/chain_controller.h"
#include "game/level/special/connected_controller.h"
#include "game/level/special/curtains_controller.h"
#include "game/level/special/fire_and_ice_controller.h"
#include "game/level/special/flipped_controller.h"
#include "game/level/special/gift_controller.h"
#include "game/level/special/gift_popups.h"
#include "game/level/special/goody_bag_controller.h"
#include "game/level/special/hammer_and_stone_controller.h"
#include "game/level/special/joker_controller.h"
#include "game/level/special/jumping_controller.h"
#include "game/level/special/lock_and_key_controller.h"
#include "game/level/special/magic_box_controller.h"
#include "game/level/special/puzzle_controller.h"
#include "game/level/special/special_rules.h"
#include "game/level/special/switching_controller.h"
#include "game/level/special/ticker_block_controller.h"
#include "game/level/special/ticking_bomb_controller.h"
#include "game/level/special/time_controller.h"
#include "game/level/special/water_controller.h"
#include "game/level/special/yin_yang_controller.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

/// What a tile wants explained: what holds it, else what it is.
SpecialTileType WhatToExplain(const GameplayTileData& tile) {
    if (!tile.SpecialEffects.empty()) return ToSpecialTileType(tile.SpecialEffects.front());
    return tile.Connections.empty() ? tile.SpecialTileType : SpecialTileType::Connected;
}

/// Has new kinds introduced when their first board begins, and answers touches that can't take a tile.
class TileGuide : public TileFamily {
public:
    TileGuide(const PlayedBoard& field, FTUEFeature& feature) : TileFamily(field), _feature(feature) {}

    void Initialize() override {
        for (const TilePtr& tile : Tiles().Tiles()) {
            const bool showsItself = tile->SpecialTileType == SpecialTileType::Puzzle;
            if (!showsItself && _feature.TryShowUnlockMechanicsPopup(WhatToExplain(*tile))) return;
        }
    }
    bool OnTap(TileItemView& tile) override {
        if (CanBeTaken(*tile.Data())) return false;
        _feature.ShowSpecialTileTooltip(tile, WhatToExplain(*tile.Data()));
        return true;
    }

private:
    FTUEFeature& _feature;
};

}  // namespace

void FTUEFeature::Initialize() {
    BaseFeature::Initialize();
    PrepareGifts();
    GetFeature<GameplayFeature>()->MakeSpecialTiles = [this](const PlayedBoard& field) {
        SpecialTilesList families;
        families.push_back(std::make_unique<FlippedController>(field));
        auto chains = std::make_unique<ChainController>(field);
        families.push_back(std::make_unique<JokerController>(field, *chains));
        families.push_back(std::move(chains));
        families.push_back(std::make_unique<FireAndIceController>(field));
        families.push_back(std::make_unique<LockAndKeyController>(field));
        families.push_back(std::make_unique<CurtainsController>(field));
        families.push_back(std::make_unique<BarrierAndBombController>(field));
        families.push_back(std::make_unique<HammerAndStoneController>(field));
        families.push_back(std::make_unique<WaterController>(field));
        families.push_back(std::make_unique<JumpingController>(field));
        families.push_back(std::make_unique<TickingBombController>(field));
        families.push_back(std::make_unique<TickerBlockController>(field));
        families.push_back(std::make_unique<CarrierController>(field));
        families.push_back(std::make_unique<SwitchingController>(field));
        families.push_back(std::make_unique<TimeController>(field));
        families.push_back(std::make_unique<ConnectedController>(field));
        families.push_back(std::make_unique<GoodyBagController>(field));
        families.push_back(std::make_unique<MagicBoxController>(field));
        auto symbols = std::make_unique<YinYangController>(field, *this);
        auto pieces = std::make_unique<PuzzleController>(field, *this, *symbols);
        families.push_back(std::move(symbols));
        families.push_back(std::move(pieces));
        families.push_back(std::make_unique<GiftController>(field));
        families.push_back(std::make_unique<TileGuide>(field, *this));
        return families;
    };
}

/// Each level offers its gift once, and what an interrupted play has won is paid at the next chance.
void FTUEFeature::PrepareGifts() {
    auto* user = GetFeature<UserStateFeature>();
    const auto pay = [this, user] { DepositGifts(*user, *GetService<InventoryService>()); };
    Listen(user->OnUserStateFetched, [this, pay](UserStateData&) {
        // Everybody must have the record before it changes.
        GetService<MonoService>()->WaitForUpdateFrames(1, pay);
    });
    auto* gameplay = GetFeature<GameplayFeature>();
    Listen(gameplay->OnLevelPrepared, [user, gameplay, pay](GameplayLevel& level) {
        pay();
        if (user->UserStateData()->lastGiftClaimLevel != gameplay->CurrentLevel()) return;
        for (GameplayBoard& board : level.BoardsList) {
            std::erase_if(board.TilesList,
                          [](const TilePtr& tile) { return tile->SpecialTileType == SpecialTileType::Gift; });
        }
    });
}

void FTUEFeature::ShowSpecialTileTooltip(TileItemView& tile, SpecialTileType kind) {
    constexpr float hideDelay = 4;
    const char* hint = KindOf(kind).Hint;
    if (!*hint) return;
    GetService<TooltipService>()->ShowTooltip({.Message = Localized(hint),
                                               .ItemToAttach = tile.Object(),
                                               .CloseFlag = TooltipCloseFlag::ClickOrDelay,
                                               .CloseDelay = hideDelay});
}

bool FTUEFeature::HasUnlockMechanicForTileType(SpecialTileType kind) const {
    const std::vector<int>& shown =
        GetFeature<UserStateFeature>()->UserStateData()->ftueData.unlockMechanicsPopup;
    return *KindOf(kind).Title &&
           std::find(shown.begin(), shown.end(), static_cast<int>(kind)) == shown.end();
}

bool FTUEFeature::TryShowUnlockMechanicsPopup(SpecialTileType kind, PopupDisplayMode mode,
                                              std::function<void()> onClosed) {
    if (!HasUnlockMechanicForTileType(kind)) return false;
    auto* user = GetFeature<UserStateFeature>();
    user->UserStateData()->ftueData.unlockMechanicsPopup.push_back(static_cast<int>(kind));
    user->SaveUserData();
    GetService<PopupService>()->ShowNew<UnlockNewMechanicsController>(mode, kind).Closed =
        std::move(onClosed);
    return true;
}

void UnlockNewMechanicsController::OnViewLoaded() {
    const TileKind& kind = KindOf(_kind);
    UnlockNewMechanicsView& view = *View();
    view._titleText->SetText(Localized(kind.Title));
    view._descriptionText->SetText(Localized(kind.Description));
    for (const auto& picture : view._container->Children())
        picture->SetActive(picture->Name() == EnumName(_kind));
}

}  // namespace vantrel
