#include "framework/flow/time_utils.h"

#include <ctime>
#include <map>

#include "engine/net/udp.h"
#include "framework/core/debugger.h"
#include "framework/flow/mono_service.h"

namespace vantrel::TimeUtils {

UtcTime ToLocal(UtcTime time) {
    const std::time_t seconds = std::chrono::floor<std::chrono::seconds>(time).time_since_epoch().count();
    std::tm local{};
    tzset();  // the player may have travelled since the game began
    localtime_r(&seconds, &local);
    return time + std::chrono::seconds(local.tm_gmtoff);
}

bool IsTimeSpanCurrentlyActive(UnixMs startAt, UnixMs endsAt, UnixMs now) {
    return (startAt == 0 || startAt <= now) && (endsAt == 0 || endsAt > now);
}

std::optional<UtcTime> GetNtpReceiveTimestamp(std::string_view reply) {
    constexpr size_t PacketSize = 48, SecondsAt = 40;
    constexpr int ServerMode = 4;
    if (reply.size() < PacketSize || (reply[0] & 7) != ServerMode) return std::nullopt;
    int64_t seconds = 0;
    for (size_t i = SecondsAt; i < SecondsAt + 4; ++i)
        seconds = seconds << 8 | static_cast<uint8_t>(reply[i]);
    if (seconds == 0) return std::nullopt;  // the server does not know the time itself
    // The count of seconds since 1900 starts again in 2036.
    constexpr int64_t From1900To1970 = 2208988800, Era = int64_t{1} << 32;
    if (seconds < Era / 2) seconds += Era;
    return UtcTime(std::chrono::seconds(seconds - From1900To1970));
}

void GetNetworkUtc(MonoService& hub, const std::string& host, int port,
                   std::function<void(UtcTime)> onComplete) {
    constexpr int TimeoutMs = 2000;
    std::string question(48, '\0');
    question[0] = 0x1B;  // version 3, from a client
    struct Waiting {
        UdpQuery query;
        Subscription updates;
    };
    const auto waiting =
        std::make_shared<Waiting>(Waiting{UdpQuery(host, port, std::move(question), TimeoutMs), {}});
    const double latest = hub.GetClock().RealTime() + TimeoutMs / 1000.0;
    waiting->updates =
        hub.OnUpdate.Add([waiting, &hub, latest, host, onComplete = std::move(onComplete)](float) {
            if (!waiting->query.IsDone() && hub.GetClock().RealTime() < latest) return;
            const auto keptUntilTheEnd = waiting;
            const auto answer = waiting->query.Answer();
            const auto time = answer ? GetNtpReceiveTimestamp(*answer) : std::nullopt;
            if (!time)
                Debugger::LogError("Failed to get ntp time!",
                                   host + (answer ? " does not know it" : " does not answer"));
            const auto complete = onComplete;
            keptUntilTheEnd->updates.End();
            complete(time.value_or(hub.GetClock().UtcNow()));
        });
}

}  // namespace vantrel::TimeUtils

namespace vantrel {

Recurrence::RecurrenceStatus Recurrence::GetRecurrenceStatus(UnixMs now) const {
    if (_endTime <= now) return {State::Expired, _endTime - now};
    if (_startTime > now) return {State::NotStarted, _startTime - now};
    if (_durationMS < 0 || _intervalMS <= 0) return {State::Active, _endTime - now};
    const UnixMs passed = (now - _startTime) % _intervalMS;
    if (passed <= _durationMS) return {State::Active, _durationMS - passed};
    return {State::Pending, _intervalMS - passed};
}

namespace {

std::map<std::string, Stopwatch>& Stopwatches() {
    static std::map<std::string, Stopwatch> running;
    return running;
}

}  // namespace

void StopwatchUtils::Start(const std::string& key) {
    if (Stopwatches().contains(key)) {
        Debugger::Log("Stop watch already contains a timer with key " + key +
                      " - overwriting existing timer");
    }
    Stopwatches()[key] = Stopwatch();
}

int64_t StopwatchUtils::ElapsedMilliseconds(const std::string& key) {
    const auto found = Stopwatches().find(key);
    return found == Stopwatches().end() ? 0 : found->second.ElapsedMilliseconds();
}

int64_t StopwatchUtils::Stop(const std::string& key, bool printResult) {
    const int64_t time = ElapsedMilliseconds(key);
    if (Stopwatches().erase(key) > 0 && printResult)
        Debugger::Log("Stopwatch: " + key + ": Time MS: " + std::to_string(time));
    return time;
}

}  // namespace vantrel
