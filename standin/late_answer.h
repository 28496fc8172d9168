#pragma once

#include <cstddef>
#include <cstdint>
#include <mutex>
#include <set>

namespace vantrel {

/// Simulates latency: an answer that a server holds back until its time has come. That is the time of all
/// servers here: where a script steps it, the game plays on meanwhile, and whoever steps has to know for
/// which answers not to wait.
class LateAnswer {
public:
    explicit LateAnswer(int milliseconds);
    ~LateAnswer();
    LateAnswer(const LateAnswer&) = delete;

    bool IsDue() const;
    /// How many answers are held back at this time.
    static size_t CountHeld();

private:
    static inline std::mutex _lock;
    static inline std::multiset<int64_t> _dueTimes;  ///< of all that there are

    const int64_t _due;
};

}  // namespace vantrel
