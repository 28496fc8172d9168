#include "framework/platform/advertising_info.h"

#include "framework/core/debugger.h"
#include "framework/flow/timer_service.h"

namespace vantrel {

void AdvertisingInfo::RequestAdvertisingIdentifierAsync(
    std::function<void(const ResultOf<std::string>&)> callback) {
    Debugger::Log("AdvertisingInfo.SetAdvertisingIdentifier start");
    // Whoever comes first, the platform or the timer, takes the callback.
    const auto end = [waiting = std::make_shared<decltype(callback)>(std::move(callback))](std::string id) {
        if (const auto tell = std::exchange(*waiting, nullptr)) tell(ResultOf<std::string>(std::move(id)));
    };
    bool isAsked = false;
    try {
        isAsked = _ask && _ask([end](const std::string& id, const std::string& error) {
                      if (!error.empty())
                          Debugger::LogError(
                              "AdvertisingInfo.OnRequestAdvertisingIdentifierAsync Failed to "
                              "get Advertising Identifier, " +
                              error);
                      end(error.empty() ? id : "");
                  });
    } catch (const std::exception& exception) {
        Debugger::LogException(exception, "AdvertisingInfo.SetAdvertisingIdentifier exception");
    }
    constexpr float longest = 3, untilNextFrame = 0.001f;
    _timerService.StartTimer(isAsked ? longest : untilNextFrame, [end] { end(""); },
                             {.timeMode = TimerService::TimeMode::RealTime, .onTick = {}});
}

}  // namespace vantrel
