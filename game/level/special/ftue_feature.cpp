#include "game/level/special/ftue_feature.h"

#include <algorithm>

#include "framework/flow/mono_service.h"
#include "framework/overlays/tooltip_service.h"
#include "framework/popups/popup_service.h"
#include "framework/ui/localized_text.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/special/gift_popups.h"
#include "game/level/special/special_rules.h"
#include "game/level/special/tile_families.h"
#include "game/level/special/tile_family.h"
#include "game/level/special/tile_pictures.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

/// Has new kinds introduced when their first board begins, and answers touches that can't take a tile.
class TileGuide : public TileFamily {
public:
    TileGuide(const PlayedBoard& field, FTUEFeature& feature) : TileFamily(field), _feature(feature) {}

    void Initialize() override {
        for (const TilePtr& tile : Tiles().Tiles()) {
            if (tile->SpecialTileType == SpecialTileType::Puzzle) continue;  // it shows itself
            for (const SpecialTileType kind : KindsOf(*tile)) {
                if (_feature.TryShowUnlockMechanicsPopup(kind)) return;
            }
        }
    }
    bool OnTap(TileItemView& tile) override {
        if (CanBeTaken(*tile.Data())) return false;
        _feature.ShowSpecialTileTooltip(tile, KindsOf(*tile.Data()).front());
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
        SpecialTilesList families = MakeTileFamilies(field, *this);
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
    TilePictures(view.Object()).Show(*view._container, _kind);
}

}  // namespace vantrel
