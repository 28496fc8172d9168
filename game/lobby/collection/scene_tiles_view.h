#pragma once

#include "framework/ui/base_view.h"

namespace vantrel {

/// Shows the icons that a garden brings into the levels. By itself it shows those of the garden that the
/// player has come to; it hides when there is nothing left to do there.
class SceneTilesView : public BaseView {
public:
    void Show(int sceneId);
    void OnStart() override;

private:
    Ref<SceneObject> _tilePrefab;  ///< copied for each icon
    bool _isShown = false;

    BOOST_DESCRIBE_CLASS(SceneTilesView, (BaseView), (), (), (_tilePrefab))
};

}  // namespace vantrel
