/*
 * Runs tweens and calls along a shared line of time. Adding a part stretches the duration; once
 * begun, the parts are sorted by their end, and Show turns progress into a time and moves each
 * part there. Going back undoes parts from the last to the first and clears isDone, so that their
 * calls can happen again in the next loop.
 */
#include "engine/animation/sequence.h"

#include <algorithm>

#include "engine/base/log.h"

namespace vantrel {

Sequence::Ptr Sequence::Add(Part part) {
    if (_hasBegun) {
        LogError("nothing can be added to a sequence that has begun");
    } else {
        _duration = std::min(std::max(_duration, part.end), Forever);
        if (part.tween) part.tween->_isInSequence = true;
        _parts.push_back(std::move(part));
    }
    return std::static_pointer_cast<Sequence>(shared_from_this());
}

// The length is taken now, so delay and loops of the tween must be set before it is added.
Sequence::Ptr Sequence::Insert(float at, const TweenPtr& tween) {
    _lastStart = at;
    return Add({at, at + tween->Length(), tween, {}});
}

Sequence::Ptr Sequence::InsertCallback(float at, std::function<void()> callback) {
    return Add({at, at, nullptr, std::move(callback)});
}

// A callback that is empty stretches the duration. `_lastStart` is the start of the pause, so that
// Join starts along with it.
Sequence::Ptr Sequence::AppendInterval(float seconds) {
    _lastStart = _duration;
    return InsertCallback(_duration + seconds, nullptr);
}

void Sequence::Kill() {
    Tween::Kill();
    for (const Part& part : _parts) {
        if (part.tween) part.tween->Kill();
    }
}

// Tweens drops parts from its own list, so they are reached through their sequence.
void Sequence::KillAllOf(const Tracked& targetOrOwner) {
    Tween::KillAllOf(targetOrOwner);
    for (const Part& part : _parts) {
        if (part.tween) part.tween->KillAllOf(targetOrOwner);
    }
}

void Sequence::Begin() {
    // So that a long step calls back in the right order.
    std::ranges::stable_sort(_parts, [](const Part& a, const Part& b) { return a.end < b.end; });
}

void Sequence::Show(float progress) {
    const double now = static_cast<double>(progress) * _duration;
    const bool isBack = now < _now;
    _now = now;
    if (isBack) return GoBack(now);
    for (size_t i = 0; i < _parts.size() && _isActive && !IsOrphan(); ++i) {
        Part& part = _parts[i];
        if (part.isDone || now + Epsilon < part.at) continue;
        if (part.tween) {
            if (!part.tween->_isActive || part.tween->IsOrphan()) continue;
            part.tween->_isSilent = _isSilent;
            if (!part.tween->GoTo(now - part.at)) continue;
        }
        // Set before the call, which may complete this sequence and so come through here again.
        part.isDone = true;
        // The completion is left in place, unlike in Finish, because another loop may need it.
        const auto call = part.tween ? part.tween->_onComplete : part.callback;
        if (call && !_isSilent) Guard("call of a sequence", call);
    }
}

void Sequence::GoBack(double now) {
    // Backwards, so that if several parts change the same value, the start of the earliest is what
    // remains.
    for (size_t i = _parts.size(); i-- > 0 && _isActive;) {
        Part& part = _parts[i];
        if (now + Epsilon >= part.end) continue;
        part.isDone = false;
        if (!part.tween || !part.tween->_hasBegun || !part.tween->_isActive || part.tween->IsOrphan())
            continue;
        if (now > part.at + part.tween->_delay) {
            part.tween->GoTo(now - part.at);
        } else {
            part.tween->Rewind();
        }
    }
}

void Sequence::Rewind() {
    _loop = 0;
    _now = 0;
    // With 0 instead of -1, a call at time 0 would count as still over and not happen again.
    GoBack(-1);
}

// `_loop` is still the loop that ended. Its remaining parts are run to the end before anything is
// put back.
void Sequence::NextLoop() {
    const bool wasBack = _isBackAndForth && _loop % 2 == 1;
    if (!wasBack) Show(1);
    if (wasBack || !_isBackAndForth) Rewind();
}

}  // namespace vantrel
