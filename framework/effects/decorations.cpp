/*
 * Moves, fades, bends and arranges scene objects through small components that hardly depend on
 * one another. Some start engine tweens and leave the motion to them, others count time on each
 * update, and the text effects hand their label a function that bends it. Where tweens are
 * registered in _tweens, a new round ends the old ones first. ShadowTrail keeps its pool outside
 * its own object and so has to destroy it itself.
 */
#include "framework/effects/decorations.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/animation/clip_player.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "engine/text/label.h"
#include "framework/core/debugger.h"
#include "framework/core/running_services.h"
#include "framework/platform/feedback.h"
#include "framework/platform/vibrate_service.h"

namespace vantrel {

void FlipBook::OnStart() {
    _image = Object().Get<Image>();
    if (!_image) Debugger::LogError("No Image component found.");
    if (flipbookFrames.empty()) Debugger::LogError("No frames assigned to the flipbook.");
    // With three frames a start at 5 becomes 2. The inner max keeps the upper bound at 0 for an
    // empty list, as clamp needs bounds in order.
    currentFrame = std::clamp(currentFrame, 0, std::max(static_cast<int>(flipbookFrames.size()) - 1, 0));
    ShowFrame();
}

void FlipBook::ShowFrame() {
    // Time beyond the due moment is dropped, not carried over: at a rate of 10 and updates of 0.03
    // s, a picture stays for about 0.12 s.
    _shownFor = 0;
    if (_image && !flipbookFrames.empty())
        _image->SetSprite(flipbookFrames[static_cast<size_t>(currentFrame)]);
}

void FlipBook::OnUpdate() {
    _shownFor += Engine().clock->Delta();
    if (!_image || flipbookFrames.empty() || _shownFor < 1 / flipbookRate) return;
    const int count = static_cast<int>(flipbookFrames.size());
    // From the last of four frames, 3, the loop goes back to 0; without it the index stays at 3.
    currentFrame = loop ? (currentFrame + 1) % count : std::min(currentFrame + 1, count - 1);
    ShowFrame();
}

void AttachAnimationToObject::OnStart() {
    const auto clip = Clip::Find(*Engine().assets, animationClip);
    if (!clip) return;
    Object().Add<ClipPlayer>().Play(animationClip);
    const float length = clip->Length();
    std::vector<Vec2> x, y;
    // A scale without a time, or a time without a scale, is ignored.
    for (size_t i = 0; i < std::min(scaleKeyframes.size(), timeKeyframes.size()); ++i) {
        // Key times are in the clip's seconds and become shares of its length: 0.5 s in a clip of
        // 2 s lies at 0.25.
        const float time = timeKeyframes[i] / length;
        const Vec2 scale = scaleKeyframes[i] * (animationCurve.IsEmpty() ? 1 : animationCurve.At(time));
        x.push_back({time, scale.x});
        y.push_back({time, scale.y});
    }
    if (x.empty()) return;
    // The tween lasts as long as the clip, and the linear ease keeps progress equal to the share
    // of time used for the keys. The curves move into the callback because x and y end with this
    // method.
    Engine()
        .tweens
        ->Start(&Object(), length, {},
                [&object = Object(), x = Curve(std::move(x)), y = Curve(std::move(y))](float progress) {
                    object.SetLocalScale({x.At(progress), y.At(progress)});
                })
        ->SetEase(Ease::Linear);
}

void ScreenShakeUI::StartShake() {
    // Ends a shake that is still running, so that two do not work on the same object.
    _tweens.KillAllTweens();
    SceneObject& shaken = canvasRectTransform ? *canvasRectTransform : Object();
    _tweens.Register(Engine().tweens->ShakeLocal(shaken, shakeDuration, shakeMagnitude, 30)->SetDelay(_delay),
                     true);
}

void Tween_MoveTo::OnStart() {
    // An object that another tween is already changing is left to that one.
    if (!targetPosition || Engine().tweens->IsChanging(Object())) return;
    Engine()
        .tweens->Move(Object(), targetPosition->WorldPosition(), moveDuration)
        ->SetEase(_ease)
        ->SetLoops(_loopCount, _loop == LoopType::Yoyo);
}

void TweenMoveX::OnStart() {
    Engine()
        .tweens->MoveLocalX(Object(), Object().LocalPosition().x + moveAmount, duration)
        ->SetEase(easeType)
        ->SetLoops(-1, loopType == LoopType::Yoyo);
}

void DoJump::OnStart() {
    vantrel::Random& random = *Engine().decoration;
    const auto within = [&](int low, int high) {
        // An empty or reversed range gives low and draws nothing from the random source.
        return static_cast<float>(high > low ? random.Range(low, high) : low);
    };
    // Both are drawn before the check below, so the shared random source moves on equally whether
    // or not the object jumps.
    const float x = within(_minX, _maxX), y = within(_minY, _maxY);
    if (!_isJumping) return;
    // The drawn place is in world coordinates, while JumpLocal wants those of the parent.
    const Vec3 place = Object().Parent() ? Vec3{Object().Parent()->ToLocal({x, y}), 0} : Vec3{x, y, 0};
    Engine()
        .tweens->JumpLocal(Object(), place, _jumpIntensity, _jumpDuration)
        ->SetEase(_jumpCurve)
        ->SetDelay(_jumpDelay);
}

void TweenMoveFade::OnStart() {
    auto* image = Object().Get<Image>();
    if (!image) return;
    _originalPosition = Object().WorldPosition();
    image->SetAlpha(0);
    _tweens.Register(Engine().tweens->Start(this, startDelay, {}, {})->OnComplete([this] { Appear(); }));
}

// Plays one round: turn, fade in and fall start together, a timer starts the fade out, and its end
// calls this method again. OnStart stores the place and makes the first call, so the rounds repeat
// for as long as the tweens run.
void TweenMoveFade::Appear() {
    Image& image = *Object().Get<Image>();
    vantrel::Tweens& tweens = *Engine().tweens;
    _tweens.KillAllTweens();  // a slow fall may still be under way
    image.SetAlpha(0);
    // The fall aims at a fixed point below _originalPosition, so without this step a later round
    // would have little or no way left to go.
    Object().SetWorldPosition(_originalPosition);
    Object().SetLocalRotation(0);
    _tweens.Register(tweens.Rotate(Object(), Engine().decoration->Range(0.0f, 45.0f), rotationDuration));
    _tweens.Register(tweens.Fade(image, 1, fadeInDuration));
    _tweens.Register(tweens.Move(Object(), _originalPosition + Vec3{0, -moveDistance, 0}, moveDuration)
                         ->SetEase(Ease::Linear));
    // This delay counts from the start of the round, beside the fade in and the fall, not after
    // them.
    _tweens.Register(tweens.Start(this, fadeOutDelay, {}, {})->OnComplete([this, &image] {
        _tweens.Register(Engine().tweens->Fade(image, 0, fadeOutDuration)->OnComplete([this] { Appear(); }));
    }));
}

void ShadowTrail::OnStart() {
    _mySpriteRenderer = Object().Get<SpriteRenderer>();
    if (!_mySpriteRenderer) {
        Debugger::Log("No SpriteRenderer component found on this game object " + Object().Name() +
                      " Destroying ShadowTrail component");
        // Nothing may follow the removal, as the component can be gone by then.
        return Object().Remove(*this);
    }
    // The pool stands in the scene and not below this object; as children, the shadows would move
    // along with it and leave no trail.
    _shadowsParent = Object().GetScene().Create("ShadowsPoolParent For " + Object().Name());
    for (int i = 0; i < maxNumberOfObjectsInPool; ++i) {
        SceneObject& shadow = _shadowsParent->AddChild("shadow" + std::to_string(i));
        shadow.SetActive(false);
        _shadowObjectPool.push_back({&shadow.Add<SpriteRenderer>()});
    }
}

void ShadowTrail::OnLateUpdate() {
    if (!_shadowsParent) return;
    if (!isShadowTrailActive) return HideAll();
    // All shadows age first, then at most one is placed per frame. With 5 in the pool, 0.5 s of
    // life and frames of 0.02 s, five frames use up the pool, and nothing more is placed until the
    // first one runs out.
    for (Shadow& shadow : _shadowObjectPool) {
        shadow.secondsLeft -= Engine().clock->Delta();
        if (shadow.secondsLeft <= 0) shadow.sprite->Object().SetActive(false);
    }
    const auto free =
        std::ranges::find_if(_shadowObjectPool, [](const Shadow& shadow) { return shadow.secondsLeft <= 0; });
    if (free != _shadowObjectPool.end()) Place(*free);
}

void ShadowTrail::Place(Shadow& shadow) {
    shadow.secondsLeft = shadowTrailDestroyTime;
    SpriteRenderer& copy = *shadow.sprite;
    // Copies every described field, so the shadow takes on the present look of the sprite. The
    // alpha has to be set after this loop, or the copy would overwrite it.
    for (const FieldInfo& field : copy.Class().fields->fields) {
        field.type().copy(field.In(static_cast<Component*>(&copy)),
                          field.In(static_cast<Component*>(_mySpriteRenderer.Get())));
    }
    copy.SetAlpha(shadowStartingAlpha);
    copy.Object().SetLocalScale(Object().LocalScale());
    copy.Object().SetWorldPosition(Object().WorldPosition());
    copy.Object().SetActive(true);
}

void ShadowTrail::HideAll() {
    if (!_shadowsParent) return;
    for (Shadow& shadow : _shadowObjectPool) {
        // Zero marks the shadow as free, so the trail can start again at once with the full pool.
        shadow.secondsLeft = 0;
        shadow.sprite->Object().SetActive(false);
    }
}

void ShadowTrail::OnDestroy() {
    if (_shadowsParent) _shadowsParent->Destroy();
}

// A preset with a known name comes first. Without one, or with an unknown name, the service
// vibrates for _ms, provided that it is running.
void Vibrate::Run() const {
    const auto target = _usePreset ? VibrationTargetFromName(_preset) : std::nullopt;
    if (target) return vantrel::Vibrate(*target);
    if (const auto* service = RunningServices::Find<VibrateService>()) service->Vibrate(_ms);
}

// Sets the active buttons in two columns from the top down and can fit its own size to them.
// Hidden buttons leave no gap, and the size of the first active one counts for all.
void ButtonsLayoutView::RecalculateLayout() {
    std::vector<SceneObject*> buttons;
    for (const auto& button : _buttons) {
        if (button && button->IsActiveSelf()) buttons.push_back(button.Get());
    }
    if (buttons.empty()) return;
    const Vec2 button = buttons.front()->Rect()->Size();
    // Rounds up, so five buttons need three rows.
    const size_t rows = (buttons.size() + 1) / 2;
    Vec2 size = Object().Rect()->Size();
    if (_horizontalDynamicSize) size.x = button.x * 2 + _horizontalPadding;
    if (_verticalDynamicSize)
        size.y = button.y * static_cast<float>(rows) + _verticalPadding * static_cast<float>(rows - 1);
    Object().Rect()->SetSize(size);
    for (size_t i = 0; i < buttons.size(); ++i) {
        // True only for the last button of an odd number, which has no neighbour and goes to the
        // middle of the lower edge.
        const bool isAlone = i + 1 == buttons.size() && i % 2 == 0;
        // With buttons 100 wide and a padding of 20 the centres lie at -60 and 60, which leaves 20
        // between them.
        const float side = (button.x + _horizontalPadding) / 2;
        // With a height of 40, a padding of 10 and three rows, the fitted height is 140. The rows
        // then lie at 50 and 0, and a lone last button at (40 - 140) / 2 = -50.
        const float row = (button.y + _verticalPadding) * static_cast<float>(i / 2);
        buttons[i]->Rect()->SetAnchoredPosition(
            isAlone ? Vec2{0, (button.y - size.y) / 2}
                    : Vec2{i % 2 == 0 ? -side : side, (size.y - button.y) / 2 - row});
    }
}

void WarpText::OnEnable() {
    auto* label = Object().Get<Label>();
    if (!label) return;
    label->SetBend([this](float place, float width) {
        constexpr float Step = 0.0001f;
        const float lift = VertexCurve.At(place) * CurveScale,
                    next = VertexCurve.At(place + Step) * CurveScale;
        // The angle follows the slope between two near points of the curve. If the lift grows by
        // 0.01 while Step * width is also 0.01, the text tilts by 45 degrees, in radians.
        return Label::Bend{lift, std::atan2(next - lift, Step * width)};
    });
}

void WarpText::OnDisable() {
    // The bend function holds this component, so it is taken off the label when the component is
    // switched off.
    if (auto* label = Object().Get<Label>()) label->SetBend({});
}

void WaveText::OnEnable() {
    auto* label = Object().Get<Label>();
    if (!label) return;
    label->SetBend([this, label](float place, float) {
        constexpr double circle = 2 * std::numbers::pi;
        const double rounds = Engine().clock->Time() / _waveDuration;
        // Keeps only the share of the current round: at 7 s with a duration of 2, 3.5 rounds leave
        // 0.5, which is half a circle. A whole _waveFrequency lets the wave join up where a round
        // begins anew.
        const double time = circle * (rounds - std::floor(rounds));
        // The offset grows with the size of the text in bytes, so a longer text shows more waves
        // and not wider ones.
        const double phase =
            _waveFrequency * time + _waveOffset * place * static_cast<double>(label->Text().size());
        return Label::Bend{_waveAmplitude * static_cast<float>(std::sin(phase)), 0};
    });
}

void WaveText::OnDisable() {
    if (auto* label = Object().Get<Label>()) label->SetBend({});
}

}  // namespace vantrel
