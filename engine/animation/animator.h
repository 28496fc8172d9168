#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/clip.h"
#include "engine/animation/tween.h"
#include "engine/scene/component.h"

namespace vantrel {

/// Plays clips on its object, one at a time. A state has the name of its clip unless `_clips` names another
/// one; a state without any clip is over at once, but it is over all the same: whoever waits for its end is
/// told.
class Animator : public Component {
public:
    /// The state with that name begins when the animators are next moved on; until then `IsInTransition`.
    void SetTrigger(std::string_view trigger);
    /// True begins the state with that name, false the one named "Not" and the name.
    void SetBool(std::string_view name, bool value);
    bool GetBool(std::string_view name) const;
    /// Makes the state current within the call.
    void Play(std::string_view state, float normalizedTime = 0);
    /// Shows the state at this time and stays there.
    void Pose(std::string_view state, float normalizedTime);
    /// Ends the current state now; what its clip still had to call is called.
    void Skip();

    const std::string& State() const { return _state; }
    /// 1 and more once the state's clip is over.
    float NormalizedTime() const;
    bool IsInTransition() const { return !_pending.empty(); }
    bool IsPlaying() const { return _tween && _tween->IsActive(); }
    /// Once, when the current state ends or another one takes its place.
    void OnStateEnd(std::function<void()> callback) { _onEnd = std::move(callback); }
    /// A method that somebody waits for: where the clip does not call it, it is called at the clip's end.
    void ExpectCall(std::string method) { _expected.push_back(std::move(method)); }

    void OnUpdate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void Begin(std::string state, float normalizedTime);
    void Reach(float time);
    void Ended();
    void Call(const std::string& method);

    std::map<std::string, std::string> _clips;
    std::string _startState;

    std::string _state, _pending;
    std::map<std::string, bool, std::less<>> _bools;
    std::shared_ptr<const Clip> _clip;
    std::unique_ptr<Clip::Binding> _binding;
    TweenPtr _tween;
    float _time = 0;
    size_t _nextCall = 0;
    std::vector<std::string> _expected;
    std::function<void()> _onEnd;

    BOOST_DESCRIBE_CLASS(Animator, (Component), (), (), (_clips, _startState))
};

}  // namespace vantrel
