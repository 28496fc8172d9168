/*
 * Takes tasks in under a lock, then swaps the whole batch out and runs it unlocked, so that a task
 * may call `Execute` itself.
 */
#include "engine/base/thread_injector.h"

#include "engine/base/log.h"

namespace vantrel {

void ThreadInjector::Execute(Task task) {
    const std::lock_guard lock(_lock);
    _posted.push_back(std::move(task));
}

void ThreadInjector::InvokeFromMainThread() {
    {
        const std::lock_guard lock(_lock);
        _running.swap(_posted);
    }
    for (const Task& task : _running) Guard("task from another thread", task);
    _running.clear();
}

}  // namespace vantrel
