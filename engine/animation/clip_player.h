#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/clip.h"
#include "engine/animation/tween.h"
#include "engine/scene/component.h"

namespace vantrel {

/// Plays clips on its object, one at a time, each under a name. The name is also that of the clip in the
/// content, unless `_clips` says otherwise. If there is no such clip, nothing moves, but its end is still
/// reported in the next frame.
///
/// If the object is switched off, it keeps its pose and the clip's end is reported. Switched on again, the
/// clip goes on from there. The clip `_startState` plays whenever the object is switched on with nothing left
/// to do.
class ClipPlayer : public Component {
public:
    /// Makes the clip current within the call.
    void Play(std::string_view name, float normalizedTime = 0);
    /// Shows the clip at this time and stays there.
    void Pose(std::string_view name, float normalizedTime);
    /// Ends the current clip, and leaves the object as it is.
    void Stop();
    /// Ends the current clip now, with all calls that it still had to make.
    void Skip();

    bool IsPlaying() const { return _phase == Phase::Running && IsActive(); }
    /// The name under which the current clip was started.
    const std::string& Current() const { return _current; }
    /// How long the current clip is, in seconds.
    float Length() const { return _motion.GetClip() ? _motion.GetClip()->Length() : 0; }
    /// How far the current clip is: 1 and more once it is over. A clip that loops counts on.
    float NormalizedTime() const;
    bool Loops() const { return _motion.GetClip() && _motion.GetClip()->Loops(); }
    /// The content's clip for each name.
    std::map<std::string, std::string, std::less<>>& Clips() { return _clips; }

    /// Calls back once: when the current clip ends, or another one takes its place, or it is stopped. One
    /// that loops ends, for this purpose, with its first round.
    void OnEnd(std::function<void()> callback) { _onEnd = std::move(callback); }
    /// Promises that this method is called: where the clip does not call it, that happens at the clip's end.
    void ExpectCall(std::string method) { _expected.push_back(std::move(method)); }

    void OnUpdate() override;
    /// Lets the first picture of an object that was switched on after `OnUpdate` already show the start of
    /// its clip.
    void OnLayout() override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    std::string _next;  ///< begins with the next frame

private:
    enum class Phase { Over, Running, Standing };

    void Begin(std::string name, float normalizedTime);
    void Run();
    /// Whether the clip that the ticker belongs to still plays: a call may have stopped it, begun another one
    /// or destroyed the object.
    bool GoesOn(const TweenPtr& ticker) const;
    void Advance(float seconds);
    void MakeCalls(float until);
    void Call(const std::string& method);
    void TellEnd();

    std::map<std::string, std::string, std::less<>> _clips;
    std::string _startState;

    std::string _current;
    ClipMotion _motion;
    Phase _phase = Phase::Over;
    float _time = 0;
    int _rounds = 0;
    size_t _nextCall = 0;
    TweenPtr _ticker;  ///< a new one for each clip that begins; moves it on after the tweens of the frame
    std::vector<std::string> _expected;
    std::function<void()> _onEnd;

    BOOST_DESCRIBE_CLASS(ClipPlayer, (Component), (), (), (_clips, _startState))
};

}  // namespace vantrel
