#pragma once

#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "game/lobby/collection/scene_tiles_view.h"
#include "game/lobby/garden/scene_configs.h"
#include "game/lobby/screen/lobby_page.h"

namespace vantrel {

/// A garden in the collection: its picture, its name, and the icons that it brings into the levels.
class SceneCardView : public BaseView {
public:
    Ref<ExtendedButton> _button;
    Ref<SceneObject> _scenePreview;  ///< the garden itself, made small, stands in it
    Ref<ExtendedText> _title;
    Ref<SceneObject> _tapToViewGo, _lockIcon;
    Ref<SceneTilesView> _tiles;

    BOOST_DESCRIBE_CLASS(SceneCardView, (BaseView),
                         (_button, _scenePreview, _title, _tapToViewGo, _lockIcon, _tiles), (), ())
};

class SceneCollectionView : public LobbyPageView {
public:
    Ref<SceneCardView> _scenePopupItemPrefab;  ///< copied for each garden

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(SceneCollectionView, (LobbyPageView), (_scenePopupItemPrefab), (), ())
};

/// The last page of the lobby: all gardens, as the player has made them. Those still to come are locked.
class SceneCollectionController : public LobbyPageController {
protected:
    void OnViewLoaded() override;
    bool IsMyView(const BaseView& view) const override {
        return dynamic_cast<const SceneCollectionView*>(&view) != nullptr;
    }

private:
    void CreateCard(const SceneConfig& garden);
    void UpdateCard(const SceneConfig& garden, SceneCardView& card);
    bool IsOwned(const SceneConfig& garden) const;
};

}  // namespace vantrel
