#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>

#include "engine/base/event.h"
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

    /// Without timers no step can be delayed.
    static Ptr Create(TimerService* timers = nullptr, bool enableLogs = false);

    /// The name, "Owner: Method", is for the log.
    Ptr Then(std::string name, Operation operation) {
        return Add(std::move(name), std::move(operation), false);
    }
    /// Together with the step before.
    Ptr And(std::string name, Operation operation) {
        return Add(std::move(name), std::move(operation), true);
    }
    /// A flow of its own as one step. Gives the branch; its `Finally` gives this queue again.
    Ptr Branch(std::string flowName) { return AddBranch(std::move(flowName), false); }
    Ptr AndBranch(std::string flowName) { return AddBranch(std::move(flowName), true); }
    /// The next step that is added waits so long, in real time, before it starts.
    Ptr WaitMS(int milliseconds);
    Ptr Finally(Done onQueueComplete = {});

    /// Ignored while it runs.
    void Run(std::string flowName);
    /// Nobody is told any more, and nothing new starts. What has started goes on, but its report is ignored.
    void Cancel();

    /// Steps that have not started yet, with those of branches.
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
        bool isParallel;
        int delayMS;
    };

    Ptr Add(std::string name, Operation operation, bool isParallel);
    Ptr AddBranch(std::string flowName, bool isParallel);
    void StartGroup();
    void GroupMemberEnded();
    void Start(const std::shared_ptr<Step>& step);
    void Reported(const Step& step, const Result& result);
    void Complete();
    void LogEnd(const std::string& what, const Result& result, bool isFlow) const;

    TimerService* _timers = nullptr;
    bool _enableLogs = false;
    std::string _flowName;
    std::weak_ptr<OperationsQueue> _parent;  ///< of a branch
    std::deque<std::shared_ptr<Step>> _operations;
    int _nextOperationDelayMS = 0;
    int _running = 0;
    bool _canceled = false;
    Result _result;
    Done _onQueueComplete;
};

}  // namespace vantrel
