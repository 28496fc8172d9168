#pragma once

#include <any>
#include <chrono>
#include <concepts>
#include <deque>
#include <functional>
#include <memory>
#include <string>

#include "engine/base/event.h"
#include "engine/base/type_name.h"
#include "framework/core/result.h"

namespace vantrel {

class TimerService;

/// A flow of asynchronous steps.
///
///     OperationsQueue::Create(timers)
///         ->Then("Login: FetchContent", [&](Done done) { content.Fetch(done); })
///         ->And("Login: FetchShop", [&](Done done) { shop.Fetch(done); })
///         ->Then("Login: Open", …)
///         ->Finally([](const Result& result) { … })
///         ->Run("login");
///
/// A step and those added to it with `And` start together; the next group starts when all of them have
/// reported. After a failure the group is still waited for, then the flow ends. A running queue keeps itself
/// alive.
class OperationsQueue : public std::enable_shared_from_this<OperationsQueue> {
public:
    using Operation = std::function<void(Done)>;
    using Ptr = std::shared_ptr<OperationsQueue>;

    /// Makes an empty queue. Without timers no step can be delayed. Failures are logged in any case.
    static Ptr Create(TimerService* timers = nullptr, bool enableLogs = false);
    /// Makes a queue whose first step receives this value.
    template <class T>
    static Ptr Do(T args, TimerService* timers = nullptr, bool enableLogs = false) {
        const Ptr queue = Create(timers, enableLogs);
        queue->_lastOperationResult = std::move(args);
        return queue;
    }
    /// Whether all queues that are made from now on log each step.
    static inline bool ForceEnableLogs = false;

    /// Adds a step behind all others. The name, "Owner: Method", is for the log.
    Ptr Then(std::string name, Operation operation) {
        return Add(std::move(name), std::move(operation), false);
    }
    /// Adds a step that runs together with the one before.
    Ptr And(std::string name, Operation operation) {
        return Add(std::move(name), std::move(operation), true);
    }
    /// Adds a step whose failure is only logged: the flow goes on.
    Ptr ThenOptional(std::string name, Operation operation) {
        return Add(std::move(name), std::move(operation), false, true);
    }
    Ptr AndOptional(std::string name, Operation operation) {
        return Add(std::move(name), std::move(operation), true, true);
    }
    template <class T>
    using Send = std::function<void(const ResultOf<T>&)>;
    /// Adds a step that hands a value to the group after it.
    template <class T>
    Ptr ThenSend(std::string name, std::function<void(Send<T>)> operation) {
        return Then(std::move(name), [this, operation](Done done) { operation(Sender<T>(std::move(done))); });
    }
    /// Adds a step that receives a value. It fails without running when the group before has not ended with
    /// such a value.
    template <class T>
    Ptr ThenReceive(const std::string& name, std::function<void(const T&, Done)> operation) {
        return Then(name, [this, name, operation](Done done) {
            const T* value = std::any_cast<T>(&_lastOperationResult);
            if (value) return operation(*value, std::move(done));
            done(Result::Failure(name + " failed casting to Result<" + std::string(TypeName<T>()) + ">!"));
        });
    }
    /// Adds a step that does both.
    template <class TReceived, class TSent>
    Ptr ThenSendReceive(const std::string& name,
                        std::function<void(const TReceived&, Send<TSent>)> operation) {
        return ThenReceive<TReceived>(name, [this, operation](const TReceived& value, Done done) {
            operation(value, Sender<TSent>(std::move(done)));
        });
    }
    /// Adds a flow of its own as one step. Gives the branch; its `Finally` gives this queue again.
    Ptr Branch(std::string flowName) { return AddBranch(std::move(flowName), false); }
    Ptr AndBranch(std::string flowName) { return AddBranch(std::move(flowName), true); }
    /// Adds another queue as one step.
    Ptr Add(const Ptr& queue, const std::string& flowName, bool isParallel = false);
    /// Drops the next step that is added when the answer is false. A condition is asked when that step would
    /// run; skipped, it succeeds.
    Ptr If(std::same_as<bool> auto isWanted) {
        _ignoreNextAddOperation = !isWanted;
        return shared_from_this();
    }
    Ptr If(std::function<bool()> condition);
    /// Lets the next step that is added wait so long, in real time, before it starts.
    Ptr WaitMS(int milliseconds);
    Ptr Finally(Done onQueueComplete = {});
    /// Calls back at the end with what the last step has handed on. Without such a value the flow counts as
    /// failed.
    template <class T>
    Ptr Finally(std::function<void(const ResultOf<T>&)> onQueueComplete) {
        return Finally([this, onQueueComplete](Result result) {
            const T* value = std::any_cast<T>(&_lastOperationResult);
            if (!value)
                result.AddResult(Result::Failure(_flowName + " failed casting to Result<" +
                                                 std::string(TypeName<T>()) + ">!"));
            onQueueComplete(value ? ResultOf<T>(result, *value) : ResultOf<T>(result));
        });
    }

    /// Starts the flow. Ignored while it runs.
    void Run(std::string flowName);
    /// Ends the flow: nobody is told any more, and nothing new starts. What has started goes on, but its
    /// report is ignored.
    void Cancel();

    /// The number of steps that have not started yet, with those of branches.
    int GetTotalOperationsCount() const;
    const std::string& FlowName() const { return _flowName; }

    Event<> OnOperationQueueStartedEvent;
    Event<const Result&> OnOperationCompleteEvent;  ///< after each step
    Event<const Result&> OnOperationQueueCompleteEvent;

private:
    struct Step {
        std::string name;
        Operation operation;
        Ptr branch;
        bool isParallel, isOptional;
        int delayMS;
        std::function<bool()> condition;
        std::chrono::steady_clock::time_point start;
    };

    template <class T>
    Send<T> Sender(Done done) {
        return [this, done = std::move(done)](const ResultOf<T>& result) {
            if (result.Success()) _sent = result.Data;
            done(result);
        };
    }
    Ptr Add(std::string name, Operation operation, bool isParallel, bool isOptional = false);
    Ptr AddBranch(std::string flowName, bool isParallel);
    void ExecuteNextOperation();
    void GroupMemberEnded();
    void Start(const std::shared_ptr<Step>& step);
    void OnOperationComplete(const Step& step, Result result);
    void OnOperationQueueCompleted();
    void LogEnd(const std::string& what, const Result& result, bool isFlow,
                std::chrono::steady_clock::time_point start) const;

    TimerService* _timerService = nullptr;
    bool _enableLogs = false;
    std::string _flowName;
    std::weak_ptr<OperationsQueue> _parentQueue;  ///< of a branch
    std::deque<std::shared_ptr<Step>> _operations;
    int _nextOperationDelayMS = 0;
    bool _ignoreNextAddOperation = false;
    std::function<bool()> _nextOperationCondition;
    std::any _sent, _lastOperationResult;  ///< what the step that reported last handed on
    std::chrono::steady_clock::time_point _start;
    int _parallelOperationsCounter = 0;
    bool _canceled = false;
    Result _result;
    Done _onQueueComplete;
};

}  // namespace vantrel
