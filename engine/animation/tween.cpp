#include "engine/animation/tween.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/log.h"

namespace vantrel {

TweenPtr Tween::SetLoops(int loops, bool backAndForth) {
    _loops = loops;
    _isBackAndForth = backAndForth;
    return shared_from_this();
}

float Tween::Length() const {
    return _loops < 0 ? std::numeric_limits<float>::infinity() : _delay + _duration * static_cast<float>(_loops);
}

bool Tween::GoTo(float seconds) {
    seconds -= _delay;
    if (seconds < 0) return false;
    if (!_hasBegun) {
        _hasBegun = true;
        if (_begin) _begin();
        Begin();
    }
    const float loops = _duration > 0 ? seconds / _duration : std::numeric_limits<float>::infinity();
    const bool isOver = _loops >= 0 && loops >= static_cast<float>(_loops);
    // The last loop ends at 1, not at the start of the next one.
    const int loop = isOver ? std::max(_loops - 1, 0) : static_cast<int>(std::min(loops, 1e9f));
    float progress = isOver ? 1 : _duration > 0 ? loops - static_cast<float>(loop) : 1;
    if (_isBackAndForth && loop % 2 == 1) progress = 1 - progress;
    Show(_curve.IsEmpty() ? Apply(_ease, progress) : _curve.At(progress));
    if (_onUpdate) _onUpdate();
    return isOver;
}

void Tween::Complete(bool callsBack) {
    if (!_isActive) return;
    const TweenPtr self = shared_from_this();
    _isActive = false;
    if (!_hasTarget || _target) GoTo(_loops < 0 ? _delay + _duration : Length());
    const auto onComplete = std::exchange(_onComplete, nullptr);
    if (callsBack && onComplete) Guard("end of a tween", onComplete);
}

Sequence::Ptr Sequence::Insert(float at, const TweenPtr& tween) {
    tween->_isInSequence = true;
    _lastStart = at;
    _parts.push_back({at, tween, {}});
    _duration = std::max(_duration, at + tween->Length());
    return Self();
}

Sequence::Ptr Sequence::InsertCallback(float at, std::function<void()> callback) {
    _parts.push_back({at, nullptr, std::move(callback)});
    _duration = std::max(_duration, at);
    return Self();
}

Sequence::Ptr Sequence::AppendInterval(float seconds) {
    _lastStart = _duration;
    _duration += seconds;
    return Self();
}

Sequence::Ptr Sequence::PrependInterval(float seconds) {
    for (Part& part : _parts) part.at += seconds;
    _duration += seconds;
    return Self();
}

void Sequence::Begin() {
    std::stable_sort(_parts.begin(), _parts.end(), [](const Part& a, const Part& b) { return a.at < b.at; });
}

void Sequence::Show(float progress) {
    const float now = progress * _duration;
    const TweenPtr self = shared_from_this();  // a callback may drop the last reference to it
    for (size_t i = 0; i < _parts.size(); ++i) {
        Part& part = _parts[i];
        // A hair of tolerance: sums of parts are not exact.
        if (part.isDone || now < part.at - 1e-5f) continue;
        if (!part.tween) {
            part.isDone = true;
            Guard("call of a sequence", part.callback);
            continue;
        }
        if (part.tween->_hasTarget && !part.tween->_target) {
            part.isDone = true;
        } else if (part.tween->_isActive && part.tween->GoTo(now - part.at + 1e-5f)) {
            part.isDone = true;
            part.tween->_isActive = false;
            if (part.tween->_onComplete) Guard("end of a tween", part.tween->_onComplete);
        }
    }
    if (progress >= 1 && _loops != 1) {
        for (Part& part : _parts) {
            part.isDone = false;
            if (part.tween) part.tween->_isActive = true;
        }
    }
}

}  // namespace vantrel
