#pragma once

#include "framework/controllers/sub_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "game/lobby/collection/scene_tiles_view.h"
#include "game/lobby/garden/scene_configs.h"

namespace vantrel {

/// A garden in the list: its picture, its name, and the icons that it brings into the levels.
class ScenePopupItemView : public BaseView {
public:
    Ref<ExtendedButton> _button;
    Ref<SceneObject> _scenePreview;  ///< the garden itself, made small, stands in it
    Ref<ExtendedText> _title;
    Ref<SceneObject> _tapToViewGo, _lockIcon;
    Ref<SceneTilesView> _tiles;

    BOOST_DESCRIBE_CLASS(ScenePopupItemView, (BaseView),
                         (_button, _scenePreview, _title, _tapToViewGo, _lockIcon, _tiles), (), ())
};

/// All gardens, as the player has made them. Those still to come are locked. The lobby's last page shows
/// them, and so does a popup.
class BaseSceneView : public BaseView {
public:
    Ref<ScenePopupItemView> _scenePopupItemPrefab;  ///< copied for each garden

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(BaseSceneView, (BaseView), (_scenePopupItemPrefab), (), ())
};

class BaseSceneController : public SubController<BaseSceneView> {
protected:
    void OnViewLoaded() override;

private:
    void CreateSceneItem(const SceneConfig& garden);
    void ConfigureSceneItem(const SceneConfig& garden, ScenePopupItemView& card);
    void CreateScenePreview(const SceneConfig& garden);
    bool IsOwned(const SceneConfig& garden) const;
};

}  // namespace vantrel
