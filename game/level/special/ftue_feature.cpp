#include "game/level/special/ftue_feature.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "engine/ui/canvas.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/debugger.h"
#include "framework/overlays/tooltip_service.h"
#include "framework/popups/popup_service.h"
#include "framework/ui/localized_text.h"
#include "game/goods/rewards/on_screen.h"
#include "game/ground/debug/debug_features.h"
#include "game/level/play/ftue_records.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/play/tile_item_view.h"
#include "game/level/special/special_rules.h"
#include "game/level/special/tile_pictures.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void FTUEFeature::FetchData(Done onComplete) {
    GetService<AssetBundlesService>()->LoadRecord<FTUEConfig>(
        "config", "FTUEConfig", "", [this, onComplete](const ResultOf<FTUEConfig>& config) {
            if (config.Failed()) Debugger::LogError("Failed to load FTUE config", config.ToString());
            _config = config.Data;
            Report(onComplete);
        });
}

void FTUEFeature::ShowSpecialTileTooltip(SceneObject& tile, SpecialTileType kind) {
    const auto& hints = _config._specialTileTooltipHintPairs;
    const auto hint = std::ranges::find(hints, kind, &SpecialTileTooltipHintPair::Type);
    if (hint == hints.end()) return;
    // What holds a tile is known as soon as somebody has touched it, and needs no popup any more.
    const bool holdsTile = kind == SpecialTileType::Chain || kind == SpecialTileType::Frozen;
    if (holdsTile && !WasUnlockMechanicsShownForTileType(kind))
        Data().specialTileTooltips.push_back(static_cast<int>(kind));
    const auto* view = tile.Get<TileItemView>();
    const int moreRows = view ? view->Data()->TileSize.y - TileSize.y : 0;  // a curtain is several tiles tall
    const float higher = static_cast<float>(moreRows) / 2 * CellSize / Canvas::WorldPerUnit;
    GetService<TooltipService>()->ShowTooltip({.Message = Localized(hint->TooltipText),
                                               .ItemToAttach = tile,
                                               .CloseFlag = TooltipCloseFlag::ClickOrDelay,
                                               .CloseDelay = _config._specialTileTooltipHideDelay,
                                               .Offset = _config._tileTooltipOffset + Vec2{0, higher}});
}

const SpecialTilePopupData* FTUEFeature::TryGetPopupDataForSpecialTileType(SpecialTileType kind) const {
    const auto& all = _config._unlockMechanicsPopupDatas;
    const auto found = std::ranges::find(all, kind, &SpecialTilePopupData::Type);
    return found == all.end() ? nullptr : &*found;
}

FTUEData& FTUEFeature::Data() const { return GetFeature<UserStateFeature>()->Part<FTUERecord>().ftueData; }

bool FTUEFeature::WasUnlockMechanicsShownForTileType(SpecialTileType kind) const {
    const auto holds = [kind](const std::vector<int>& kinds) {
        return Contains(kinds, static_cast<int>(kind));
    };
    return holds(Data().specialTileTooltips) || holds(Data().unlockMechanicsPopup);
}

bool FTUEFeature::HasUnlockMechanicForTileType(SpecialTileType kind) const {
    return TryGetPopupDataForSpecialTileType(kind) && !WasUnlockMechanicsShownForTileType(kind);
}

bool FTUEFeature::TryShowUnlockMechanicsPopup(SpecialTileType kind, PopupDisplayMode mode,
                                              std::function<void()> onClosed, const SceneObject* bar) {
    const auto open = _popup.lock();
    if ((open && open->State() != PopupState::Closed) || !HasUnlockMechanicForTileType(kind) ||
        GetFeature<DebugSkipAnimationFeature>()->Skips(DebugSkip::SkipGameplayAnimations))
        return false;
    auto popup = GetService<ControllerFactory>()->Create<UnlockNewMechanicsController>(
        *TryGetPopupDataForSpecialTileType(kind), bar);
    popup->Seen = [this, kind] {
        SkipUnlockMechanics(kind);
        // It explains locks as well.
        if (kind == SpecialTileType::MultipleKeys) SkipUnlockMechanics(SpecialTileType::Lock);
    };
    popup->Closed = std::move(onClosed);
    _popup = popup;
    // It comes once and never again: neither the back key nor a tap beside it closes it.
    GetFeature<GameplayFeature>()->ShowUntilNextPlay(
        std::move(popup), mode, {.AllowedClosingByHotkey = false, .CloseOnBlockerClick = false});
    return true;
}

void FTUEFeature::SkipUnlockMechanics(SpecialTileType kind) {
    if (!HasUnlockMechanicForTileType(kind)) return;
    Data().unlockMechanicsPopup.push_back(static_cast<int>(kind));
    GetFeature<UserStateFeature>()->SaveUserData();
}

void FTUEFeature::IntroduceNewKind(const TileBoard& board) {
    auto* gameplay = GetFeature<GameplayFeature>();
    if (gameplay->CurrentGameType() == GameType::Default)
        gameplay->HasNewMechanic = TryIntroduceNewKind(board);
}

bool FTUEFeature::TryIntroduceNewKind(const TileBoard& board) {
    if (HasDifferentKeys(board) && TryShowUnlockMechanicsPopup(SpecialTileType::MultipleKeys)) return true;
    for (const TilePtr& tile : board.Tiles()) {
        if (tile->SpecialTileType == SpecialTileType::Puzzle) continue;  // it shows itself
        for (const SpecialTileType kind : KindsOf(*tile)) {
            if (TryShowUnlockMechanicsPopup(kind)) return true;
        }
    }
    return false;
}

std::vector<TesterCommand> FTUEFeature::Commands() {
    return {{"flip_delay", "X: so many seconds between tiles that turn over, such as 0.05",
             [this](const std::string& seconds) {
                 GetFeature<GameplayFeature>()->FlipDelay = DecimalIn(seconds);
             }}};
}

void UnlockNewMechanicsController::OnViewLoaded() {
    UnlockNewMechanicsView& view = *View();
    view._titleText->SetText(Localized(_news.Title));
    view._descriptionText->SetText(Localized(_news.Description));
    TilePictures(view.Object()).Show(*view._container, _news.Type);
    if (_bar) ShowBar();
}

void UnlockNewMechanicsController::ShowBar() {
    constexpr float gap = 50, ribbon = 130;  // over the frame's edge
    SceneObject& bar = CopyOnto(View()->Object(), *_bar);
    RectTransform& frame = *View()->_frame->Rect();
    const float place = bar.LocalPosition().y + bar.Rect()->Size().y / 2 + gap + frame.Size().y / 2;
    const float highest = View()->Object().Rect()->Size().y / 2 - ribbon - frame.Size().y / 2;
    const float excess = std::max(place - highest, 0.0f);  // on a low screen both come down
    frame.SetAnchoredPosition({0, place - excess});
    bar.SetLocalPosition(bar.LocalPosition() - Vec3{0, excess});
}

}  // namespace vantrel
