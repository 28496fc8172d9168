#pragma once

#include <functional>
#include <string>

#include "engine/base/event.h"
#include "framework/core/result.h"

namespace vantrel {

class TimerService;

/// The identifier by which advertisers know a device. Whoever asks for it gets an answer in any case, if
/// need be an empty one: a player does not wait for it.
class AdvertisingInfo {
public:
    using Answer = std::function<void(const std::string& id, const std::string& error)>;
    /// Asks the platform, which may answer late, never or with an error. False where there is nobody to ask.
    using Ask = std::function<bool(Answer)>;

    explicit AdvertisingInfo(TimerService& timers, Ask ask = {})
        : _timerService(timers), _ask(std::move(ask)) {}

    /// Calls back with the identifier: always with success, in a later frame.
    void RequestAdvertisingIdentifierAsync(std::function<void(const ResultOf<std::string>&)> callback);

    /// What the player says to being followed by others: 0 until they are asked, which happens on no Linux.
    int GetStatus() const { return 0; }
    Event<int> OnStatusUpdated;

private:
    TimerService& _timerService;
    const Ask _ask;
};

}  // namespace vantrel
