#pragma once

#include <functional>
#include <memory>

#include "engine/animation/ease.h"
#include "engine/base/ref.h"

namespace vantrel {

class Tween;
using TweenPtr = std::shared_ptr<Tween>;

/// A change over time. Made by `Tweens`, and set up as a sentence:
///
///     tweens.MoveLocal(tile, {3, 1}, 0.4f)->SetEase(Ease::OutBack)->SetDelay(0.1f)->OnComplete(land);
///
/// It ends by itself, without calling back, when what it changes or its owner is gone. A completion is called
/// once, and never after `Kill`. If something has to follow in any case, use `OnEnd`.
class Tween : public std::enable_shared_from_this<Tween> {
public:
    using Step = std::function<void(float progress)>;

    virtual ~Tween() = default;

    TweenPtr SetEase(Ease ease) {
        _ease = ease;
        return shared_from_this();
    }
    TweenPtr SetEase(Curve curve) {
        _curve = std::move(curve);
        return shared_from_this();
    }
    TweenPtr SetDelay(float seconds) {
        _delay = seconds;
        return shared_from_this();
    }
    /// How often it runs, below 0 for ever: back and forth, or each time from the start.
    TweenPtr SetLoops(int loops, bool backAndForth = false);
    /// Also ends the tween when `owner` is gone: for callbacks that need something else than what the tween
    /// changes.
    TweenPtr SetOwner(const Tracked& owner);
    /// Calls back after each step.
    TweenPtr OnUpdate(std::function<void()> callback) {
        _onUpdate = std::move(callback);
        return shared_from_this();
    }
    /// Calls back when it is complete. Takes the place of a callback that was set before.
    TweenPtr OnComplete(std::function<void()> callback) {
        _onComplete = std::move(callback);
        return shared_from_this();
    }
    /// As `OnComplete`, but also, in the next frame, when somebody else ends it early: by
    /// `Tweens::KillTarget`, or by destroying what it changes while its owner is still there. Not for a part
    /// of a sequence.
    TweenPtr OnEnd(std::function<void()> callback) {
        _reportsAnyEnd = true;
        return OnComplete(std::move(callback));
    }
    const std::function<void()>& Completion() const { return _onComplete; }

    bool IsActive() const { return _isActive; }
    bool HasTarget(const Tracked* target) const { return _target == target; }
    /// Stops it where it is, without any callback.
    virtual void Kill() { _isActive = _isInterrupted = false; }
    /// Jumps to its end, and calls back unless told otherwise. One without an end stops where it is.
    void Complete(bool callsBack = true);

    /// How long it takes in seconds, with its delay and all its loops.
    float Length() const;
    /// Whether it runs for ever. Any length near to that counts, such as half of an endless tween's.
    bool IsEndless() const { return Length() > Forever / 1000; }

protected:
    friend class Sequence;
    friend class Tweens;

    /// In seconds; not infinite, so that sums and parts of it are numbers.
    static constexpr float Forever = 1e9f;
    static constexpr double Epsilon = 1e-5;  ///< sums of frames and of parts are not exact

    /// Reads the values from which it starts.
    virtual void Begin() {}
    virtual void Show(float /*progress*/) {}
    /// Called when one loop is over and another one follows.
    virtual void NextLoop() {}
    /// Puts it back to its start, ready to run once more.
    virtual void Rewind();
    virtual void KillAllOf(const Tracked& targetOrOwner);

    /// Moves to where it stands after so many seconds. True once it is over.
    bool GoTo(double seconds);
    void Finish();
    /// Ends it on behalf of somebody else, so that `OnEnd` still calls back.
    void Interrupt();
    void ReportInterruption();
    bool IsOrphan() const { return (_hasTarget && !_target) || (_hasOwner && !_owner); }

    Ref<const Tracked> _target, _owner;
    bool _hasTarget = false, _hasOwner = false;
    float _duration = 0, _delay = 0;
    double _elapsed = 0;
    Ease _ease = Ease::OutQuad;
    Curve _curve;
    int _loops = 1, _loop = 0;
    bool _isBackAndForth = false, _isActive = true, _hasBegun = false;
    bool _isInSequence = false;  ///< which then moves it on
    bool _isSilent = false;      ///< runs to its end without callbacks
    bool _isCompleting = false;
    bool _reportsAnyEnd = false, _isInterrupted = false;
    std::function<void()> _onUpdate, _onComplete;
};

}  // namespace vantrel
