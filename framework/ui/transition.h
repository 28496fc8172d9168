#pragma once

#include <functional>

#include "engine/scene/component.h"
#include "framework/ui/tweens_collection.h"

namespace vantrel {

enum class TransitionType { In = 0, Out = 1 };

/// How a view comes and goes. It calls back once: at its end, or when somebody else ends its motion. One that
/// is overtaken by its own next one, or is destroyed, calls nobody. This base has nothing to show and is over
/// at once.
class Transition : public Component {
public:
    void StartTransition(TransitionType type, std::function<void()> onCompleted) {
        type == TransitionType::In ? In(std::move(onCompleted)) : Out(std::move(onCompleted));
    }
    virtual void In(std::function<void()> onCompleted) { Call(onCompleted); }
    virtual void Out(std::function<void()> onCompleted) { Call(onCompleted); }

    void KillTweens() { _tweens.KillAllTweens(); }
    void OnDestroy() override { KillTweens(); }

protected:
    void Run(const TweenPtr& motion, std::function<void()> onEnd) {
        _tweens.Register(motion->SetOwner(*this)->OnEnd(std::move(onEnd)));
    }
    static void Call(const std::function<void()>& callback) {
        if (callback) callback();
    }

    TweensCollection _tweens;

private:
    BOOST_DESCRIBE_CLASS(Transition, (Component), (), (), ())
};

}  // namespace vantrel
