#pragma once

#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace vantrel {

/// A queue of tasks from other threads for the main thread, which runs them in the next frame.
class ThreadInjector {
public:
    using Task = std::function<void()>;

    /// Adds a task for the main thread. Any thread may call this.
    void Execute(Task task);
    /// Whether the caller is on the main thread, which is the one that made this object.
    bool IsCurrent() const { return std::this_thread::get_id() == _thread; }
    /// Runs all tasks, once a frame. What they add in turn waits for the next one.
    void InvokeFromMainThread();

private:
    const std::thread::id _thread = std::this_thread::get_id();
    std::mutex _lock;
    std::vector<Task> _posted, _running;
};

}  // namespace vantrel
