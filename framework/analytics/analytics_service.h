#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/analytics/analytics_events.h"
#include "framework/log/logger_service.h"

namespace vantrel {

class Preferences;
class Timer;

struct AnalyticsServiceConfig : BaseServiceConfig {
    bool EnableAnalyticsEmit = false;
    int StartBatchingAfter = 50;  ///< so many events go out at once, each by itself
    int AnalyticsEventsBatchCapacity = 10;
    int AnalyticsEventsBatchTimeoutMS = 10000;
    std::vector<std::string> AnalyticsKeys;                     ///< values that every event carries
    std::map<std::string, std::vector<std::string>> EventKeys;  ///< and those of single events
    std::vector<EventName> EventsWithDuration;
    int MaxDurationMS = 30000;
    std::vector<std::string> KnownIssues;  ///< beginnings of errors that are not reported
    int ShortStackCharCount = 300;
    int MaxUniqueErrorReporting = 100;
    int MaxLogsReporting = 5000;
};
BOOST_DESCRIBE_STRUCT(AnalyticsServiceConfig, (BaseServiceConfig),
                      (EnableAnalyticsEmit, StartBatchingAfter, AnalyticsEventsBatchCapacity,
                       AnalyticsEventsBatchTimeoutMS, AnalyticsKeys, EventKeys, EventsWithDuration,
                       MaxDurationMS, KnownIssues, ShortStackCharCount, MaxUniqueErrorReporting,
                       MaxLogsReporting))

/// Gives each event what the server wants to know with it, and keeps it until the server has it. What is left
/// at the end of a run is kept on the device and goes out in the next one. Errors in the log become events
/// too.
class AnalyticsService : public IAnalyticsService {
public:
    /// More than this are not kept: whoever never has a connection shall not fill the disk.
    static constexpr size_t MaxEvents = 500;

    /// `formerFile` is where older games kept what was left.
    AnalyticsService(Preferences& preferences, std::filesystem::path formerFile, Event<>& onClientQuit)
        : _preferences(preferences), _formerFile(std::move(formerFile)), _onClientQuit(onClientQuit) {}

    void Emit(EventName name, EventCategory category, Value::Map properties = {}) override;
    void Emit(std::string name, EventCategory category, Value::Map properties = {}) override;
    void SetProvider(std::shared_ptr<IAnalyticsProvider> provider) override {
        _provider = std::move(provider);
    }

    bool IsEnabled() const override;
    void Dispose() override;

protected:
    void Initialize() override;

private:
    void AddDuration(EventName name, EventCategory category, Value::Map& properties);
    void AddMembers(const std::vector<std::string>& keys, Value& event) const;
    void ReportLog(const LoggerService::Entry& entry, const LoggerService::History& history);
    void SendEvents();
    void SaveEvents();
    void Quit();

    Preferences& _preferences;
    const std::filesystem::path _formerFile;
    Event<>& _onClientQuit;
    const AnalyticsServiceConfig* _config = nullptr;  ///< none while nothing is taken note of
    std::shared_ptr<IAnalyticsProvider> _provider;

    Value::List _events;  ///< oldest first
    bool _isSending = false, _isEmitting = false;
    bool _hasSaved = false;  ///< some of them are kept on the device
    int _eventId = 1;
    size_t _batchCapacity = 1;
    std::map<EventName, std::optional<double>> _watches;  ///< when it began; none once its end has been told

    int _reportedLogsCount = 0;
    std::map<std::string, int> _errorsHashCounter;
    std::string _lastErrorHash;  ///< empty as soon as anything else has happened

    std::shared_ptr<Timer> _batchTimer;
};

}  // namespace vantrel
