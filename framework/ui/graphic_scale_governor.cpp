#include "framework/ui/graphic_scale_governor.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"

namespace vantrel {

void GraphicScaleGovernor::Init(SceneObject& root) {
    _root = root;
    _rootInitialScale = root.LocalScale();
    _targetsInitialScales.clear();
    for (const auto& target : _targets)
        _targetsInitialScales.push_back(target ? target->LocalScale() : Vec2{1, 1});
}

void GraphicScaleGovernor::SetTweenScale(Vec2 factor) {
    _tweenScale = factor;
    if (_root && _mode != Mode::ScaleTargetsOnly) _root->SetLocalScale(_rootInitialScale * factor);
    if (_mode == Mode::ScaleRoot) return;
    const Vec2 ofTargets = _mode == Mode::ScaleTargetsOnly ? factor : Vec2{1 / factor.x, 1 / factor.y};
    for (size_t i = 0; i < _targets.size(); ++i) {
        if (_targets[i]) _targets[i]->SetLocalScale(_targetsInitialScales[i] * ofTargets);
    }
}

void GraphicScaleGovernor::StartHoverScale(Vec2 factor, Ease ease, float seconds) {
    if (_tween) _tween->Complete();
    if (!_root) return;
    _tween = _root->GetScene().Engine().tweens->To<Vec2>(
        _root.Get(), [this] { return _tweenScale; }, [this](Vec2 value) { SetTweenScale(value); }, factor,
        seconds);
    _tween->SetEase(ease);
}

void GraphicScaleGovernor::StartPunchScale(Vec2 amplitude, float seconds) {
    if (_tween) _tween->Complete();
    if (!_root || seconds <= 0) return;
    const Vec2 rest = _tweenScale;
    _tween = _root->GetScene().Engine().tweens->Start(
        _root.Get(), seconds, {}, [this, amplitude, rest](float progress) {
            SetTweenScale(rest + amplitude * Tweens::Swing(progress, 10, 1));
        });
    _tween->SetEase(Ease::Linear);
}

void GraphicScaleGovernor::SetInitialScale() {
    if (_tween) _tween->Kill();
    SetTweenScale({1, 1});
}

}  // namespace vantrel
