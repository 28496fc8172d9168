#include "framework/analytics/analytic_service.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/contains.h"
#include "engine/base/md5.h"
#include "engine/storage/preferences.h"
#include "framework/analytics/analytics_provider.h"
#include "framework/analytics/device_properties.h"
#include "framework/core/debugger.h"
#include "framework/core/enum_names.h"
#include "framework/flow/ab_testing_service.h"
#include "framework/flow/mono_service.h"
#include "framework/flow/timer_service.h"
#include "framework/platform/device_service.h"

namespace vantrel {

namespace {

constexpr size_t MaxEventsPerRequest = 50;

/// Whoever groups errors on the server computes the same.
std::string ErrorHash(const std::string& text) {
    std::string ascii;
    for (const char c : text) {
        const auto byte = static_cast<uint8_t>(c);
        const bool goesOn = (byte & 0xC0) == 0x80;  // within a character
        if (!goesOn) ascii += byte < 0x80 ? c : '?';
    }
    return Md5(ascii);
}

}  // namespace

bool AnalyticService::IsEnabled() const {
    const auto* config = Configs() ? Configs()->GetConfig<AnalyticsServiceConfig>() : nullptr;
    return config && config->IsOn() && config->EnableAnalyticsEmit;
}

void AnalyticService::Initialize() {
    _config = Configs()->GetConfig<AnalyticsServiceConfig>();
    _analyticsLocalSave.emplace(_preferences, _formerFile);
    if (GetService<ABTestingService>()->FlagEnabled("send_all_logs", true)) {
        _analyticsEventsBatchCapacity = MaxEventsPerRequest;
    } else if (_config->StartBatchingAfter < 1) {
        _analyticsEventsBatchCapacity = static_cast<size_t>(_config->AnalyticsEventsBatchCapacity);
    }
    TimerService::Options options{.timeMode = TimerService::TimeMode::RealTime,
                                  .mode = TimerService::Mode::PerSecondUpdate,
                                  .recurring = true,
                                  .onTick = {}};
    _analyticsEventsBatchTimer = GetService<TimerService>()->StartTimerMs(
        _config->AnalyticsEventsBatchTimeoutMS, [this] { EmitAggregatedEvents(); }, std::move(options));

    Listen(_onClientQuit, [this] { Quit(); });
    auto* logger = GetService<LoggerService>();
    for (auto* event : {&logger->OnLogErrorReceivedEvent, &logger->OnLogExceptionReceivedEvent}) {
        Keep(event->Add(
            [this](const auto& entry, const auto& history) { EmitClientExceptionLog(entry, history); }));
    }
    Listen(GetService<MonoService>()->OnApplicationPauseEvent, [this](bool isPaused) {
        Emit(isPaused ? EventName::app_deactivated : EventName::app_activated, EventCategory::completed);
        if (isPaused) SaveEvents();  // the system may end a game that nobody looks at
    });
    Emit(EventName::app_start, EventCategory::completed);
}

void AnalyticService::Emit(EventName name, EventCategory category, Value::Map properties) {
    if (!_config) return;
    const auto& timed = _config->EventsWithDuration;
    if (Contains(timed, name)) AddDuration(name, category, properties);
    Emit(std::string(EnumName(name)), category, std::move(properties));
}

void AnalyticService::AddDuration(EventName name, EventCategory category, Value::Map& properties) {
    const double now = GetService<MonoService>()->GetClock().RealTime();
    if (category == EventCategory::intent) {
        _watches[name] = now;
        return;
    }
    const auto watch = _watches.find(name);
    if (watch == _watches.end()) return;
    const double milliseconds = watch->second ? (now - *watch->second) * 1000 : 0;
    watch->second.reset();
    properties.emplace_back(
        "duration",
        std::to_string(std::min(std::llround(milliseconds), static_cast<long long>(_config->MaxDurationMS))));
}

void AnalyticService::Emit(std::string name, EventCategory category, Value::Map properties) {
    if (!_config) return;
    _isEmitting = true;
    Value event(std::move(properties));
    if (!event.Find("id")) event["id"] = NewGuid();
    event["event_name"] = name;
    event["event_id"] = std::to_string(_eventId);
    event["event_category"] = EnumName(category);
    event["event_elapsed_time"] = std::to_string(GetService<MonoService>()->GetClock().Time());
    AddProperties(_config->AnalyticsKeys, event);
    const auto keys = _config->EventKeys.find(name);
    if (keys != _config->EventKeys.end()) AddProperties(keys->second, event);
    _analyticsEventsBatch.push_back(std::move(event));
    if (_hasQuit) SaveEvents();

    if (_eventId++ == _config->StartBatchingAfter && _analyticsEventsBatchCapacity == 1) {
        _analyticsEventsBatchCapacity = static_cast<size_t>(_config->AnalyticsEventsBatchCapacity);
    }
    if (_analyticsEventsBatch.size() >= _analyticsEventsBatchCapacity) EmitAggregatedEvents();
    _lastErrorHash.clear();
    _isEmitting = false;
}

void AnalyticService::AddProperties(const std::vector<std::string>& keys, Value& event) const {
    for (const std::string& key : keys) {
        if (event.Find(key)) continue;
        Value value = GetDeviceProperty(*Services(), key);
        if (value.IsNone() && _provider) value = _provider->GetProperty(key);
        if (!value.IsNone()) event[key] = std::move(value);
    }
}

void AnalyticService::EmitAggregatedEvents() {
    if (!_sentEvents.empty() || _analyticsEventsBatch.empty() || !_provider) return;
    if (!_provider->IsReady()) {
        // They lie on the device meanwhile, since the game may be killed.
        _heldBack.push_back(_analyticsLocalSave->SaveBatch(std::exchange(_analyticsEventsBatch, {})));
        return;
    }
    TakeHeldBack();
    const auto end = _analyticsEventsBatch.begin() +
                     static_cast<std::ptrdiff_t>(std::min(_analyticsEventsBatch.size(), MaxEventsPerRequest));
    _sentEvents.assign(std::make_move_iterator(_analyticsEventsBatch.begin()), std::make_move_iterator(end));
    _analyticsEventsBatch.erase(_analyticsEventsBatch.begin(), end);
    _provider->Send(_sentEvents, [this](const Result& result) {
        Value::List events = std::exchange(_sentEvents, {});
        if (result.Failed()) {
            _analyticsLocalSave->SaveBatch(std::move(events));
            return;
        }
        if (_restored.empty()) {
            _restored.assign(_analyticsLocalSave->LostBatches().rbegin(),
                             _analyticsLocalSave->LostBatches().rend());
            SendRestoredAnalytics();
        }
        if (_analyticsEventsBatch.size() >= _analyticsEventsBatchCapacity) EmitAggregatedEvents();
    });
}

/// What was held back goes first, so that the server gets a run's events in their order.
void AnalyticService::TakeHeldBack() {
    Value::List events;
    for (const AnalyticsLocalSave::Batch& batch : std::exchange(_heldBack, {})) {
        std::ranges::copy(batch->events, std::back_inserter(events));
        _analyticsLocalSave->DeleteBatch(batch);
    }
    _analyticsEventsBatch.insert(_analyticsEventsBatch.begin(), events.begin(), events.end());
}

/// One after the other. What the server refuses holds up none of the others.
void AnalyticService::SendRestoredAnalytics() {
    std::erase_if(_restored,
                  [](const auto& batch) { return batch->events.empty(); });  // others needed its room
    if (_restored.empty()) return;
    _provider->Send(_restored.back()->events, [this](const Result& result) {
        if (result.Success()) _analyticsLocalSave->DeleteBatch(_restored.back());
        _restored.pop_back();
        SendRestoredAnalytics();
    });
}

void AnalyticService::EmitClientExceptionLog(const LoggerService::LogInfo& entry,
                                             const LoggerService::History& history) {
    if (_isEmitting) return;  // a trouble of its own would be reported for ever
    Value::Map properties = {{"error_message", entry.message},
                             {"error_stack", entry.stackTrace},
                             {"log_type", LoggerService::GetLogTypeName(entry.type)},
                             {"meta_data", entry.metaData},
                             {"category", entry.category}};
    if (entry.type == LogType::Log) {
        if (++_reportedLogsCount >= _config->MaxLogsReporting) return;
        return Emit(EventName::client_exception, EventCategory::failed, std::move(properties));
    }
    const auto& known = _config->KnownIssues;
    if (std::ranges::any_of(known, [&](const auto& start) { return entry.message.starts_with(start); }))
        return;
    const std::string shortStack =
        entry.stackTrace.substr(0, static_cast<size_t>(_config->ShortStackCharCount));
    const std::string hash = ErrorHash(entry.message + shortStack);
    const int sightings = ++_errorsHashCounter[hash];
    if (sightings > 1 && (sightings >= _config->MaxUniqueErrorReporting || hash == _lastErrorHash)) return;

    std::string lines;
    for (const std::string& line : history) lines += line;
    properties.insert(
        properties.end(),
        {{"error_short_hash_key", hash}, {"error_short_stack", shortStack}, {"log_history", lines}});
    Emit(EventName::client_exception, EventCategory::failed, std::move(properties));
    _lastErrorHash = hash;
}

void AnalyticService::SaveEvents() {
    _analyticsLocalSave->SaveBatch(std::exchange(_analyticsEventsBatch, {}));
    _preferences.Save();
}

void AnalyticService::Quit() {
    _hasQuit = true;
    _analyticsLocalSave->SaveBatch(std::exchange(_sentEvents, {}));  // no answer will come any more
    Emit(EventName::disconnected, EventCategory::completed, {{"type", "client initiated"}});
    StopListening();
}

void AnalyticService::Dispose() {
    _config = nullptr;
    TimerService::StopTimer(_analyticsEventsBatchTimer);
    BaseService::Dispose();
}

}  // namespace vantrel
