#include "framework/flow/operations_queue.h"

#include "framework/core/debugger.h"
#include "framework/flow/timer_service.h"

namespace vantrel {

OperationsQueue::Ptr OperationsQueue::Create(TimerService* timers, bool enableLogs) {
    const Ptr queue = std::make_shared<OperationsQueue>();
    queue->_timerService = timers;
    queue->_enableLogs = enableLogs || ForceEnableLogs;
    return queue;
}

OperationsQueue::Ptr OperationsQueue::Add(std::string name, Operation operation, bool isParallel,
                                          bool isOptional) {
    const auto step = std::make_shared<Step>(Step{std::move(name),
                                                  std::move(operation),
                                                  nullptr,
                                                  isParallel,
                                                  isOptional,
                                                  std::exchange(_nextOperationDelayMS, 0),
                                                  std::exchange(_nextOperationCondition, nullptr),
                                                  {}});
    if (!std::exchange(_ignoreNextAddOperation, false)) _operations.push_back(step);
    return shared_from_this();
}

OperationsQueue::Ptr OperationsQueue::Add(const Ptr& queue, const std::string& flowName, bool isParallel) {
    const size_t before = _operations.size();
    Add(
        "Branch: " + flowName,
        [queue, flowName](Done done) {
            queue->_onQueueComplete = std::move(done);
            queue->Run(flowName);
        },
        isParallel);
    if (_operations.size() > before) _operations.back()->branch = queue;
    return shared_from_this();
}

OperationsQueue::Ptr OperationsQueue::AddBranch(std::string flowName, bool isParallel) {
    const Ptr branch = Create(_timerService, _enableLogs);
    branch->_parentQueue = weak_from_this();
    Add(branch, flowName, isParallel);
    return branch;
}

OperationsQueue::Ptr OperationsQueue::If(std::function<bool()> condition) {
    _nextOperationCondition = std::move(condition);
    return shared_from_this();
}

OperationsQueue::Ptr OperationsQueue::WaitMS(int milliseconds) {
    _nextOperationDelayMS = milliseconds;
    return shared_from_this();
}

OperationsQueue::Ptr OperationsQueue::Finally(Done onQueueComplete) {
    if (const Ptr parent = _parentQueue.lock()) return parent;
    _onQueueComplete = std::move(onQueueComplete);
    return shared_from_this();
}

int OperationsQueue::GetTotalOperationsCount() const {
    int count = 0;
    for (const auto& step : _operations) count += step->branch ? step->branch->GetTotalOperationsCount() : 1;
    return count;
}

void OperationsQueue::Run(std::string flowName) {
    if (_parallelOperationsCounter > 0) return;
    _flowName = std::move(flowName);
    _start = std::chrono::steady_clock::now();
    OnOperationQueueStartedEvent.Raise();
    if (_operations.empty()) {
        OnOperationQueueCompleted();
    } else {
        ExecuteNextOperation();
    }
}

void OperationsQueue::ExecuteNextOperation() {
    // Steps may report inside their start. The loop counts as one running step, so that the group can't end
    // before all of it has started.
    const Ptr self = shared_from_this();
    ++_parallelOperationsCounter;
    do {
        const std::shared_ptr<Step> step = std::move(_operations.front());
        _operations.pop_front();
        ++_parallelOperationsCounter;
        if (step->delayMS > 0 && _timerService) {
            _timerService->StartTimerMs(step->delayMS, [self, step] { self->Start(step); },
                                        {.timeMode = TimerService::TimeMode::RealTime});
        } else {
            Start(step);
        }
    } while (!_operations.empty() && _operations.front()->isParallel && !_canceled);
    GroupMemberEnded();
}

void OperationsQueue::Start(const std::shared_ptr<Step>& step) {
    // Once canceled, whoever has made the steps may be gone; those of a branch too.
    for (Ptr queue = shared_from_this(); queue; queue = queue->_parentQueue.lock()) {
        if (queue->_canceled) return Cancel();
    }
    const auto report = [self = shared_from_this(), step,
                         hasReported = std::make_shared<bool>(false)](const Result& r) {
        if (std::exchange(*hasReported, true))
            return Debugger::LogError(step->name + " was already completed!");
        self->OnOperationComplete(*step, r);
    };
    step->start = std::chrono::steady_clock::now();
    try {
        if (step->condition && !step->condition()) return report({});
        step->operation(report);
    } catch (const std::exception& failure) {
        Debugger::LogException(failure);
        report(Result::Failure(std::string("Exception while executing operation:\n") + failure.what()));
    }
}

void OperationsQueue::OnOperationComplete(const Step& step, Result result) {
    if (_canceled) return;
    LogEnd("operation '" + step.name + "'", result, /*isFlow=*/false, step.start);
    if (step.isOptional) result.SetSuccess();
    _lastOperationResult = std::exchange(_sent, {});
    OnOperationCompleteEvent.Raise(result);
    _result.AddResult(result);
    GroupMemberEnded();
}

void OperationsQueue::GroupMemberEnded() {
    if (--_parallelOperationsCounter > 0 || _canceled) return;
    if (_result.Success() && !_operations.empty()) {
        ExecuteNextOperation();
    } else {
        OnOperationQueueCompleted();
    }
}

void OperationsQueue::Cancel() {
    if (std::exchange(_canceled, true)) return;
    _result.SetCanceled("Operation queue was canceled manually");
    OnOperationQueueCompleted();
}

void OperationsQueue::OnOperationQueueCompleted() {
    const Ptr self = shared_from_this();
    LogEnd("flow '" + _flowName + "'", _result, /*isFlow=*/true, _start);
    // Taken out first: the callbacks may fill this queue again, or end whoever holds it.
    const auto steps = std::exchange(_operations, {});
    const Done onQueueComplete = std::exchange(_onQueueComplete, nullptr);
    const Result result = _result;
    if (!_canceled) {
        Report(onQueueComplete, result);
        OnOperationQueueCompleteEvent.Raise(result);
    }
    OnOperationQueueStartedEvent.Clear();
    OnOperationCompleteEvent.Clear();
    OnOperationQueueCompleteEvent.Clear();
}

void OperationsQueue::LogEnd(const std::string& what, const Result& result, bool isFlow,
                             std::chrono::steady_clock::time_point start) const {
    const std::string text = "[OperationsQueue] " + what;
    const auto time =
        std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - start);
    const std::string metaData = result.ToString() + "Time ms: " + std::to_string(time.count());
    const bool isFailure = result.Failed() && !_canceled;
    if (!isFailure) {
        if (_enableLogs) Debugger::Log(text + (isFlow ? " finished" : " success"), metaData);
    } else if (isFlow && !_enableLogs) {
        Debugger::Log(text + " failed", metaData);  // its step has logged the error
    } else {
        Debugger::LogError(text + " failed", metaData);
    }
}

}  // namespace vantrel
