#pragma once

#include <functional>
#include <mutex>
#include <vector>

namespace vantrel {

/// Where other threads leave what they have to tell the game. It runs on the main thread, in the next frame.
class MainThread {
public:
    using Task = std::function<void()>;

    /// From any thread.
    void Post(Task task);
    /// Once a frame. What the tasks post in turn waits for the next one.
    void RunPosted();

private:
    std::mutex _lock;
    std::vector<Task> _posted, _running;
};

}  // namespace vantrel
