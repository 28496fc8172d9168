#include "engine/animation/animator.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/tweens.h"
#include "engine/base/log.h"
#include "engine/scene/named_calls.h"
#include "engine/scene/scene.h"

namespace vantrel {

void Animator::SetTrigger(std::string_view trigger) { _pending = trigger; }

void Animator::SetBool(std::string_view name, bool value) {
    const auto found = _bools.find(name);
    if (found != _bools.end() && found->second == value) return;
    if (found != _bools.end()) {
        found->second = value;
    } else {
        _bools.emplace(name, value);
        if (!value) return;  // it has never been anything else
    }
    _pending = value ? std::string(name) : "Not" + std::string(name);
}

bool Animator::GetBool(std::string_view name) const {
    const auto found = _bools.find(name);
    return found != _bools.end() && found->second;
}

void Animator::Play(std::string_view state, float normalizedTime) { Begin(std::string(state), normalizedTime); }

void Animator::Pose(std::string_view state, float normalizedTime) {
    Begin(std::string(state), normalizedTime);
    if (_tween) _tween->Kill();
}

void Animator::OnEnable() {
    if (!_startState.empty() && _state.empty()) _pending = _startState;
}

void Animator::OnDisable() {
    if (_tween) _tween->Kill();  // the pose stays
}

void Animator::OnUpdate() {
    if (!_pending.empty()) Begin(std::exchange(_pending, {}), 0);
}

float Animator::NormalizedTime() const {
    if (_state.empty()) return 1;
    return _clip && _clip->Length() > 0 ? _time / _clip->Length() : 1;
}

void Animator::Begin(std::string state, float normalizedTime) {
    const auto onEnd = std::exchange(_onEnd, nullptr);
    if (_tween) _tween->Kill();
    _pending.clear();
    _state = std::move(state);
    const auto named = _clips.find(_state);
    _clip = Clip::Find(*Engine().assets, named == _clips.end() ? _state : named->second);
    _binding = _clip ? std::make_unique<Clip::Binding>(_clip, Object()) : nullptr;
    const float length = _clip ? _clip->Length() : 0;
    _time = normalizedTime * length;
    _nextCall = 0;
    while (_clip && _nextCall < _clip->Calls().size() && _clip->Calls()[_nextCall].time < _time) ++_nextCall;
    if (_binding) _binding->Show(_time);

    const float start = _time;
    _tween = Engine().tweens->Start(this, std::max(length - start, 0.0f), nullptr,
                                    [this, start, length](float t) { Reach(Lerp(start, length, t)); });
    _tween->SetEase(Ease::Linear)->OnComplete([this] { Ended(); });
    if (onEnd) Guard("end of a state", onEnd);
}

void Animator::Reach(float time) {
    _time = time;
    if (_binding) _binding->Show(time);
    while (_clip && _nextCall < _clip->Calls().size() && _clip->Calls()[_nextCall].time <= time) {
        Call(_clip->Calls()[_nextCall++].method);
    }
}

void Animator::Call(const std::string& method) {
    std::erase(_expected, method);
    CallByName(Object(), method);
}

void Animator::Ended() {
    const Ref<Animator> self = this;
    const std::string state = _state;
    const auto expected = std::exchange(_expected, {});
    for (const std::string& method : expected) {
        if (self) Call(method);
    }
    if (!self || state != _state) return;
    const auto onEnd = std::exchange(_onEnd, nullptr);
    if (onEnd) Guard("end of a state", onEnd);
    if (self && state == _state && _clip && _clip->Loops() && _clip->Length() > 0) Begin(state, 0);
}

void Animator::Skip() {
    if (_tween) _tween->Complete();
}

}  // namespace vantrel
