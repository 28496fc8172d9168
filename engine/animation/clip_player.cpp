#include "engine/animation/clip_player.h"

#include <algorithm>

#include "engine/animation/tweens.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/named_calls.h"
#include "engine/scene/scene.h"

namespace vantrel {

void ClipPlayer::Play(std::string_view name, float normalizedTime) {
    const auto onEnd = std::exchange(_onEnd, nullptr);
    Begin(std::string(name), normalizedTime);
    Run();
    if (onEnd) Guard("end of a clip", onEnd);
}

void ClipPlayer::Pose(std::string_view name, float normalizedTime) {
    Begin(std::string(name), normalizedTime);
    Stop();
}

void ClipPlayer::Stop() {
    _next.clear();
    if (_ticker) _ticker->Kill();
    _phase = Phase::Standing;
    TellEnd();
}

void ClipPlayer::Skip() {
    if (_phase != Phase::Running) return;
    _time = std::max(_time, Length());
    Advance(0);
}

float ClipPlayer::NormalizedTime() const {
    return Length() > 0 ? static_cast<float>(_rounds) + std::min(_time / Length(), 1.0f) : 1;
}

void ClipPlayer::OnUpdate() {
    if (!_next.empty()) Play(std::exchange(_next, {}));
}

void ClipPlayer::OnLayout() {
    if (_next == _startState) OnUpdate();
}

void ClipPlayer::OnEnable() {
    if (_phase == Phase::Running) {
        Run();
    } else if (_phase == Phase::Over && _next.empty()) {
        _next = _startState;  // in the next update, since objects that it moves may not exist yet
    }
}

void ClipPlayer::OnDisable() {
    if (_phase != Phase::Running) return;
    const TweenPtr ticker = _ticker;
    if (!Loops()) MakeCalls(Length());
    if (!GoesOn(ticker)) return;
    ticker->Kill();
    TellEnd();
}

void ClipPlayer::Begin(std::string name, float normalizedTime) {
    _next.clear();
    _current = std::move(name);
    const auto named = _clips.find(_current);
    auto clip = Clip::Find(*Engine().assets, named == _clips.end() ? _current : named->second);
    // A clip that starts again before its end keeps its first starting place, or "+x" would add up.
    if (_phase == Phase::Over || clip != _motion.GetClip()) {
        if (_phase != Phase::Over) _motion.SettleRelative();
        _motion.Bind(std::move(clip), Object());
    }
    _time = normalizedTime * Length();
    _rounds = 0;
    _nextCall = 0;
    while (_motion.GetClip() && _nextCall < _motion.GetClip()->Calls().size() &&
           _motion.GetClip()->Calls()[_nextCall].time < _time) {
        ++_nextCall;
    }
    _motion.Show(_time);
}

void ClipPlayer::Run() {
    _phase = Phase::Running;
    if (_ticker) _ticker->Kill();
    _ticker = Engine().tweens->Start(this, 1, nullptr, [this](float) {
        if (IsActive()) return Advance(Engine().clock->Delta());
        OnDisable();  // it was started while it was off
    });
    _ticker->SetLoops(-1);
}

bool ClipPlayer::GoesOn(const TweenPtr& ticker) const {
    return !IsGone() && _ticker == ticker && ticker->IsActive();
}

void ClipPlayer::Advance(float seconds) {
    constexpr float Epsilon = 1e-5f;  // sums of frames are not exact
    const TweenPtr ticker = _ticker;
    const float length = Length();
    _time += seconds;
    while (true) {
        if (_time + Epsilon >= length) _time = std::max(_time, length);
        _motion.Show(std::min(_time, length));
        MakeCalls(_time);
        if (_time < length || !GoesOn(ticker)) return;
        const bool isOver = !Loops() || length <= 0;
        if (isOver) {
            _phase = Phase::Over;
            ticker->Kill();
        }
        TellEnd();
        if (isOver || !GoesOn(ticker)) return;
        _time -= length;
        _nextCall = 0;
        ++_rounds;
    }
}

void ClipPlayer::MakeCalls(float until) {
    const TweenPtr ticker = _ticker;
    const auto clip = _motion.GetClip();
    while (clip && _nextCall < clip->Calls().size() && clip->Calls()[_nextCall].time <= until &&
           GoesOn(ticker)) {
        Call(clip->Calls()[_nextCall++].method);
    }
}

void ClipPlayer::Call(const std::string& method) {
    std::erase(_expected, method);
    CallByName(Object(), method);
}

void ClipPlayer::TellEnd() {
    if (IsGone()) return;
    const auto onEnd = std::exchange(_onEnd, nullptr);
    const auto expected = std::exchange(_expected, {});
    for (const std::string& method : expected) {
        if (!IsGone()) Call(method);
    }
    if (onEnd && !IsGone()) Guard("end of a clip", onEnd);
}

}  // namespace vantrel
