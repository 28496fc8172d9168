#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/animation/ease.h"
#include "engine/base/ref.h"

namespace vantrel {

class Tween;
using TweenPtr = std::shared_ptr<Tween>;

/// A change over time. Made by `Tweens`, and set up as a sentence:
///
///     tweens.MoveLocal(tile, {3, 1}, 0.4f)->SetEase(Ease::OutBack)->SetDelay(0.1f)->OnComplete(land);
///
/// It ends by itself when what it changes is gone. A completion is called once, and never after `Kill`.
class Tween : public std::enable_shared_from_this<Tween> {
public:
    using Step = std::function<void(float progress)>;

    virtual ~Tween() = default;

    TweenPtr SetEase(Ease ease) { _ease = ease; return shared_from_this(); }
    TweenPtr SetEase(Curve curve) { _curve = std::move(curve); return shared_from_this(); }
    TweenPtr SetDelay(float seconds) { _delay = seconds; return shared_from_this(); }
    /// Below 0 for ever. Back and forth, or each time from the start.
    TweenPtr SetLoops(int loops, bool backAndForth = false);
    /// Does not care how fast the game's time runs.
    TweenPtr SetUnscaled() { _isUnscaled = true; return shared_from_this(); }
    /// After each step.
    TweenPtr OnUpdate(std::function<void()> callback) { _onUpdate = std::move(callback); return shared_from_this(); }
    /// In place of the one before.
    TweenPtr OnComplete(std::function<void()> callback) { _onComplete = std::move(callback); return shared_from_this(); }
    const std::function<void()>& Completion() const { return _onComplete; }

    bool IsActive() const { return _isActive; }
    bool HasTarget(const Tracked* target) const { return _target == target; }
    /// Stops where it is.
    void Kill() { _isActive = false; }
    /// Jumps to its end, and calls back unless told otherwise.
    void Complete(bool callsBack = true);

    /// How long it takes with its delay and all its loops; infinite for one without an end.
    float Length() const;

protected:
    friend class Sequence;
    friend class Tweens;

    virtual void Begin() {}
    virtual void Show(float progress) { if (_step) _step(progress); }

    /// Where it stands after so many seconds. True once it is over.
    bool GoTo(float seconds);

    Ref<const Tracked> _target;
    bool _hasTarget = false;
    std::function<void()> _begin;  ///< reads the values from which it starts
    Step _step;
    float _duration = 0, _delay = 0, _elapsed = 0;
    Ease _ease = Ease::OutQuad;
    Curve _curve;
    int _loops = 1;
    bool _isBackAndForth = false, _isUnscaled = false, _isActive = true, _hasBegun = false;
    bool _isInSequence = false;  ///< which then moves it on
    std::function<void()> _onUpdate, _onComplete;
};

/// Several tweens, pauses and calls along one line of time.
class Sequence : public Tween {
public:
    using Ptr = std::shared_ptr<Sequence>;

    /// Behind everything that is in it so far.
    Ptr Append(const TweenPtr& tween) { return Insert(_duration, tween); }
    /// Together with the tween that was added last.
    Ptr Join(const TweenPtr& tween) { return Insert(_lastStart, tween); }
    Ptr Insert(float at, const TweenPtr& tween);
    Ptr AppendInterval(float seconds);
    Ptr AppendCallback(std::function<void()> callback) { return InsertCallback(_duration, std::move(callback)); }
    Ptr InsertCallback(float at, std::function<void()> callback);
    Ptr PrependInterval(float seconds);

protected:
    void Begin() override;
    void Show(float progress) override;

private:
    struct Part {
        float at;
        TweenPtr tween;                  ///< or
        std::function<void()> callback;  ///< one of the two
        bool isDone = false;
    };

    Ptr Self() { return std::static_pointer_cast<Sequence>(shared_from_this()); }

    std::vector<Part> _parts;
    float _lastStart = 0;
};

}  // namespace vantrel
