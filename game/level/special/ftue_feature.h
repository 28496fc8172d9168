#pragma once

#include "engine/text/label.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"
#include "framework/popups/popup_controller.h"
#include "game/ground/debug/tester_commands.h"
#include "game/level/levels/level_data.h"
#include "game/level/special/ftue_config.h"

namespace vantrel {

class TileBoard;
struct FTUEData;

/// Explains special tiles: with a popup when a kind comes for the first time, and with a tooltip when
/// somebody touches one that can't be taken yet.
class FTUEFeature : public BaseFeature, public ITesterCommands {
public:
    /// Loads the texts. A step of the sign-in. Without them nothing is explained, and the game goes on.
    void FetchData(Done onComplete);

    void ShowSpecialTileTooltip(SceneObject& tile, SpecialTileType kind);
    /// Whether the player has yet to be told of a kind.
    bool HasUnlockMechanicForTileType(SpecialTileType kind) const;
    /// Explains a kind of tile. False when the player knows it, when there is nothing to say about it, or
    /// while another kind is explained: two at once are too much, and this one comes in a later level. `bar`
    /// is one that has just filled up to it: the popup leaves it in its place.
    bool TryShowUnlockMechanicsPopup(SpecialTileType kind, PopupDisplayMode mode = PopupDisplayMode::Regular,
                                     std::function<void()> onClosed = {}, const SceneObject* bar = nullptr);
    /// Explains the first kind on the board that the player does not know, in an ordinary level.
    void IntroduceNewKind(const TileBoard& board);

    std::vector<TesterCommand> Commands() override;

private:
    FTUEData& Data() const;
    /// Whether the kind was explained by a popup, or by a tooltip before.
    bool WasUnlockMechanicsShownForTileType(SpecialTileType kind) const;
    /// The words about a kind, none when there is nothing to say.
    const SpecialTilePopupData* TryGetPopupDataForSpecialTileType(SpecialTileType kind) const;
    void SkipUnlockMechanics(SpecialTileType kind);
    bool TryIntroduceNewKind(const TileBoard& board);

    FTUEConfig _config;
    std::weak_ptr<PopupControllerCore> _popup;  ///< the last one
};

class UnlockNewMechanicsView : public BasePopupView {
public:
    Ref<Label> _titleText, _descriptionText;
    Ref<SceneObject> _container;  ///< where the tile is shown
    Ref<SceneObject> _frame;

    BOOST_DESCRIBE_CLASS(UnlockNewMechanicsView, (BasePopupView),
                         (_titleText, _descriptionText, _container, _frame), (), ())
};

class UnlockNewMechanicsController : public BasePopupController<UnlockNewMechanicsView> {
public:
    explicit UnlockNewMechanicsController(SpecialTilePopupData news, Ref<const SceneObject> bar = {})
        : _news(std::move(news)), _bar(bar) {
        DefaultAssetName = "UnlockMechanicsPopup";
    }

protected:
    void OnViewLoaded() override;

private:
    void ShowBar();

    const SpecialTilePopupData _news;
    const Ref<const SceneObject> _bar;
};

}  // namespace vantrel
