#pragma once

#include "engine/ui/canvas.h"
#include "game/lobby/garden/scene_view.h"

namespace vantrel {

// Pieces for gardens that want more than things and buttons.

/// A garden under water: what moves before it lies as far in front as the screen that shows the garden.
class UnderwaterSceneView : public SceneView {
public:
    void OnEnable() override;

private:
    Ref<Canvas> _effectCanvas;
    BOOST_DESCRIBE_CLASS(UnderwaterSceneView, (SceneView), (), (), (_effectCanvas))
};

/// A light that leaps from one thing to a bar's present end and bursts there.
class SceneTrailView : public Component {
public:
    Event<> OnComplete;

    void OnStart() override;
    void PlayTrail(const SceneObject& start, const SceneObject& target, float progress);

private:
    Ref<SceneObject> _fxTrail, _fxBurst;
    float _animationDelay = 1, _moveTime = 1, _burstTime = 1.5f, _curveMove = 1;
    Ease _moveEasing = Ease::Linear;
    BOOST_DESCRIBE_CLASS(SceneTrailView, (Component), (), (),
                         (_fxTrail, _fxBurst, _animationDelay, _moveTime, _burstTime, _curveMove,
                          _moveEasing))
};

/// Says something about a place in the garden for a while.
class SceneTooltipView : public BaseView {
public:
    /// Shows the tooltip at a place, which is in the garden's own units.
    void Show(Vec2 place);

private:
    float _disappearIn = 3;
    BOOST_DESCRIBE_CLASS(SceneTooltipView, (BaseView), (), (), (_disappearIn))
};

}  // namespace vantrel
