#pragma once

#include "framework/effects/tweened.h"

namespace vantrel {

/// Calls others one after the other, with waits between them.
class SequenceDelay : public Component, public INamedCalls {
public:
    void Run();
    void Stop();

    std::vector<NamedMethod> NamedMethods() override {
        return {{"Run", [this] { Run(); }}, {"Stop", [this] { Stop(); }}};
    }
    void OnDestroy() override;

private:
    struct DelayData {
        float Delay = 0;
        Listeners OnStart, OnComplete;
        BOOST_DESCRIBE_CLASS(DelayData, (), (Delay, OnStart, OnComplete), (), ())
    };
    struct Events {
        Listeners OnSequenceRun, OnSequenceComplete, OnSequenceStop;
        BOOST_DESCRIBE_CLASS(Events, (), (OnSequenceRun, OnSequenceComplete, OnSequenceStop), (), ())
    };

    void Begin(size_t index, int run);

    std::vector<DelayData> _delays;
    Events _events;
    int _run = 0;  ///< the number of the latest one
    bool _isRunning = false;
    TweenPtr _wait;  ///< of the latest one

    BOOST_DESCRIBE_CLASS(SequenceDelay, (Component), (), (), (_delays, _events))
};

/// Tells others what happens to its object.
class EventsMono : public Component, public INamedCalls {
public:
    void Reset() { _events = {}; }

    void OnCreate() override { CallListeners(_events.OnAwake); }
    void OnStart() override { CallListeners(_events.OnStart); }
    void OnEnable() override { CallListeners(_events.OnEnable); }
    void OnDisable() override { CallListeners(_events.OnDisable); }
    void OnDestroy() override { CallListeners(_events.OnDestroy); }
    std::vector<NamedMethod> NamedMethods() override {
        return {{"Reset", [this] { Reset(); }}};
    }

private:
    struct Events {
        Listeners OnAwake, OnStart, OnEnable, OnDisable, OnDestroy;
        BOOST_DESCRIBE_CLASS(Events, (), (OnAwake, OnStart, OnEnable, OnDisable, OnDestroy), (), ())
    };

    Events _events;

    BOOST_DESCRIBE_CLASS(EventsMono, (Component), (), (), (_events))
};

/// Calls others after a while, once for each time that it is asked to.
class EventsWithDelay : public Component, public INamedCalls {
public:
    void TriggerWithDelay(float seconds);
    /// Stops the latest delay. Earlier ones go on.
    void StopDelay();

    std::vector<NamedMethod> NamedMethods() override {
        return {
            {"TriggerWithDelay", [this](std::string_view seconds) { TriggerWithDelay(SecondsIn(seconds)); }},
            {"StopDelay", [this] { StopDelay(); }}};
    }

private:
    Listeners OnEvent;
    TweenPtr _delay;

    BOOST_DESCRIBE_CLASS(EventsWithDelay, (Component), (), (), (OnEvent))
};

}  // namespace vantrel
