/*
 * Keeps the time of a single tween and its ways to end. GoTo turns seconds into a loop and a
 * progress, begins the tween once its delay is over, and hands the eased progress to Show. Finish
 * reports a normal end at once; Interrupt just notes an early one, which ReportInterruption tells
 * later.
 */
#include "engine/animation/tween.h"

#include <algorithm>
#include <limits>

#include "engine/base/log.h"

namespace vantrel {

TweenPtr Tween::SetLoops(int loops, bool backAndForth) {
    _loops = loops;
    _isBackAndForth = backAndForth;
    return shared_from_this();
}

TweenPtr Tween::SetOwner(const Tracked& owner) {
    _owner = owner;
    _hasOwner = true;
    return shared_from_this();
}

float Tween::Length() const {
    return _loops < 0 ? Forever : std::min(_delay + _duration * static_cast<float>(_loops), Forever);
}

// With 2 seconds, back and forth, 2.5 is loop 1 at 0.25, shown as 0.75.
bool Tween::GoTo(double seconds) {
    seconds -= _delay;
    if (seconds < -Epsilon) return false;
    // Begins after the delay, so that the start values are those of that moment.
    if (!std::exchange(_hasBegun, true)) Begin();

    const double loops = _duration > 0 ? std::max(seconds, 0.0) / _duration : 1e9;
    const bool isOver = _loops >= 0 && seconds + Epsilon >= static_cast<double>(_duration) * _loops;
    // The last loop ends at 1, not at the start of the next one.
    const int loop = isOver ? std::max(_loops - 1, 0) : static_cast<int>(std::min(loops, 1e9));
    if (loop > _loop && !_isCompleting) NextLoop();
    _loop = loop;
    float progress = isOver || _duration <= 0 ? 1 : static_cast<float>(loops - loop);
    // With two loops the last one runs back, so the tween ends at 0, where it started.
    if (_isBackAndForth && loop % 2 == 1) progress = 1 - progress;

    Show(_curve.IsEmpty() ? Apply(_ease, progress) : _curve.At(progress));
    if (_onUpdate && !_isSilent) _onUpdate();
    return isOver;
}

void Tween::Rewind() {
    _loop = 0;
    Show(_curve.IsEmpty() ? 0 : _curve.At(0));
}

void Tween::Complete(bool callsBack) {
    if (!_isActive || _isCompleting) return;
    if (IsEndless()) return Kill();
    const TweenPtr self = shared_from_this();  // a callback may drop the last reference to it
    _isCompleting = true;
    _isSilent = !callsBack;
    // Infinity lies beyond any delay and number of loops, so GoTo takes the last loop's end.
    if (!IsOrphan()) Guard("a tween", [this] { GoTo(std::numeric_limits<double>::infinity()); });
    Finish();
}

void Tween::Finish() {
    if (!_isActive) return;  // stopped by one of its own callbacks
    // Ends it before the call, so that the callback finds it inactive and can't finish it twice.
    Kill();
    const auto onComplete = std::exchange(_onComplete, nullptr);
    if (onComplete && !_isSilent) Guard("end of a tween", onComplete);
}

void Tween::Interrupt() {
    if (!_isActive) return;
    Kill();
    // Must follow Kill, which clears this flag.
    _isInterrupted = _reportsAnyEnd;
}

void Tween::ReportInterruption() {
    if (!std::exchange(_isInterrupted, false)) return;
    // An owner that is still there is enough, even if the target is gone.
    const bool isAnybodyThere = _hasOwner ? static_cast<bool>(_owner) : !IsOrphan();
    const auto onEnd = std::exchange(_onComplete, nullptr);
    if (onEnd && isAnybodyThere) Guard("early end of a tween", onEnd);
}

void Tween::KillAllOf(const Tracked& targetOrOwner) {
    if (_target == &targetOrOwner || _owner == &targetOrOwner) Interrupt();
}

}  // namespace vantrel
