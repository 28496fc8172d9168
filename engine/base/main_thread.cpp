/*
 * Collects tasks under a lock and runs them in posting order, after the lock is released, so that
 * tasks may post too.
 */
#include "engine/base/main_thread.h"

#include "engine/base/log.h"

namespace vantrel {

void MainThread::Post(Task task) {
    const std::lock_guard lock(_lock);
    _posted.push_back(std::move(task));
}

void MainThread::RunPosted() {
    {
        const std::lock_guard lock(_lock);
        _running.swap(_posted);
    }
    for (const Task& task : _running) Guard("task from another thread", task);
    _running.clear();
}

}  // namespace vantrel
