#include "standin/late_answer.h"

#include <iterator>

#include "standin/schedule.h"

namespace vantrel {

LateAnswer::LateAnswer(int milliseconds) : _due(NowMs() + milliseconds) {
    const std::lock_guard guard(_lock);
    _dueTimes.insert(_due);
}

LateAnswer::~LateAnswer() {
    const std::lock_guard guard(_lock);
    _dueTimes.erase(_dueTimes.find(_due));
}

bool LateAnswer::IsDue() const { return _due <= NowMs(); }

size_t LateAnswer::CountHeld() {
    const std::lock_guard guard(_lock);
    return static_cast<size_t>(std::distance(_dueTimes.upper_bound(NowMs()), _dueTimes.end()));
}

}  // namespace vantrel
