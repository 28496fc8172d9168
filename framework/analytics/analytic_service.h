#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "framework/analytics/analytics_events.h"
#include "framework/analytics/analytics_local_save.h"
#include "framework/log/logger_service.h"

namespace vantrel {

class Preferences;
class Timer;

struct AnalyticsServiceConfig : BaseServiceConfig {
    bool EnableAnalyticsEmit = false;
    int StartBatchingAfter = 50;  ///< so many events go out at once, each by itself
    int AnalyticsEventsBatchCapacity = 10;
    int AnalyticsEventsBatchTimeoutMS = 10000;
    std::vector<std::string> AnalyticsKeys;                     ///< properties that every event carries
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

/// Adds the properties that the server wants to each event, and keeps it until the server has it: what can't
/// be delivered is stored on the device, and sent again after the next delivery that succeeds. Errors in the
/// log become events too.
class AnalyticService : public IAnalyticsService {
public:
    /// `formerFile` is where older games kept what was left.
    AnalyticService(Preferences& preferences, std::filesystem::path formerFile, Event<>& onClientQuit)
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
    void AddProperties(const std::vector<std::string>& keys, Value& event) const;
    void EmitClientExceptionLog(const LoggerService::LogInfo& entry, const LoggerService::History& history);
    void EmitAggregatedEvents();
    void TakeHeldBack();
    void SendRestoredAnalytics();
    void SaveEvents();
    void Quit();

    Preferences& _preferences;
    const std::filesystem::path _formerFile;
    Event<>& _onClientQuit;
    const AnalyticsServiceConfig* _config = nullptr;  ///< none while nothing is taken note of
    std::shared_ptr<IAnalyticsProvider> _provider;

    Value::List _analyticsEventsBatch;  ///< those that wait
    Value::List _sentEvents;            ///< those that the server is about to answer
    std::optional<AnalyticsLocalSave> _analyticsLocalSave;
    std::vector<AnalyticsLocalSave::Batch> _heldBack;  ///< of this run, until the server takes events
    std::vector<AnalyticsLocalSave::Batch> _restored;  ///< offered again, the last one first
    bool _isEmitting = false;
    bool _hasQuit = false;  ///< from then on each event is stored at once: popups that close now still pay
    int _eventId = 1;
    size_t _analyticsEventsBatchCapacity = 1;
    std::map<EventName, std::optional<double>> _watches;  ///< when it began; none once its end has been told

    int _reportedLogsCount = 0;
    std::map<std::string, int> _errorsHashCounter;
    std::string _lastErrorHash;  ///< empty as soon as anything else has happened

    std::shared_ptr<Timer> _analyticsEventsBatchTimer;
};

}  // namespace vantrel
