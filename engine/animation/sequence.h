#pragma once

#include "engine/animation/tween.h"

namespace vantrel {

/// Several tweens, pauses and calls along one line of time. Once it runs, nothing can be added any more.
class Sequence : public Tween {
public:
    using Ptr = std::shared_ptr<Sequence>;

    /// Adds a tween behind everything that is in it so far.
    Ptr Append(const TweenPtr& tween) { return Insert(_duration, tween); }
    /// Adds a tween that starts together with the tween or pause that was added last.
    Ptr Join(const TweenPtr& tween) { return Insert(_lastStart, tween); }
    Ptr Insert(float at, const TweenPtr& tween);
    Ptr AppendInterval(float seconds);
    Ptr AppendCallback(std::function<void()> callback) {
        return InsertCallback(_duration, std::move(callback));
    }
    Ptr InsertCallback(float at, std::function<void()> callback);

    void Kill() override;

protected:
    void Begin() override;
    void Show(float progress) override;
    void NextLoop() override;
    void Rewind() override;
    void KillAllOf(const Tracked& targetOrOwner) override;

private:
    struct Part {
        float at, end;
        TweenPtr tween;                  ///< either this
        std::function<void()> callback;  ///< or this
        bool isDone = false;
    };

    Ptr Add(Part part);
    void GoBack(double now);

    std::vector<Part> _parts;
    float _lastStart = 0;
    double _now = 0;
};

}  // namespace vantrel
