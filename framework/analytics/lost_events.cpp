/*
 * Carries unsent analytics events from one run to the next as a JSON text under one preferences
 * key. Saving flattens each event map into two parallel lists of texts; loading pairs them up
 * again and then adds what a former file still holds. When that file could be read, the joined
 * list is stored at once, so that the file can go.
 */
#include "framework/analytics/lost_events.h"

#include <algorithm>

#include "engine/records/json.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"
#include "framework/core/debugger.h"

namespace vantrel {

namespace {

constexpr std::string_view LostBatchesKey = "analytics_lost_batches";

struct AnalyticsLocalEvent {
    std::string Name;
    std::vector<std::string> Propertie_Keys, Propertie_Values;  ///< a pair at each place
};
BOOST_DESCRIBE_STRUCT(AnalyticsLocalEvent, (), (Name, Propertie_Keys, Propertie_Values))

struct AnalyticsLocalBatch {
    std::vector<AnalyticsLocalEvent> LocalLostBatch;
};
BOOST_DESCRIBE_STRUCT(AnalyticsLocalBatch, (), (LocalLostBatch))

struct AnalyticsLocalBatches {
    std::vector<AnalyticsLocalBatch> LocalLostBatches;
};
BOOST_DESCRIBE_STRUCT(AnalyticsLocalBatches, (), (LocalLostBatches))

std::string TextOf(const Value& value) {
    // None becomes an empty text and a text stays without JSON quotes. Other values apart from
    // booleans take their JSON form, so the number 3 turns into `3`.
    if (value.IsNone()) return {};
    if (const bool* isTrue = value.As<bool>()) return *isTrue ? "True" : "False";
    return value.As<std::string>() ? std::string(value.Text()) : ToJson(value);
}

void TakeOver(const std::filesystem::path& formerFile, Preferences& preferences, Value::List& events) {
    const auto text = ReadFile(formerFile);
    if (!text) return;
    Value former;
    if (FromJson(*text, former) && former.As<Value::List>()) {
        for (const Value& event : *former.As<Value::List>()) {
            if (event.As<Value::Map>()) events.push_back(event);
        }
    }
    // Stored before the file is touched: should Save fail, the file stays and is read again at the
    // next load. A file without a JSON list adds nothing, but goes just the same after a
    // successful save.
    KeepLostEvents(events, preferences);
    std::error_code ignored;
    if (preferences.Save()) std::filesystem::remove(formerFile, ignored);
}

}  // namespace

Value::List LoadLostEvents(Preferences& preferences, const std::filesystem::path& formerFile) {
    const std::string text = preferences.GetText(LostBatchesKey);
    AnalyticsLocalBatches saved;
    std::string error;
    if (!text.empty() && !FromJson(text, saved, &error))
        Debugger::LogError("[Analytics] the events of the last run cannot be read", error);
    Value::List events;
    for (const AnalyticsLocalBatch& batch : saved.LocalLostBatches) {
        for (const AnalyticsLocalEvent& event : batch.LocalLostBatch) {
            Value::Map properties;
            // Lists of unequal length are cut to the shorter one, so three keys with two values
            // give two pairs.
            const size_t count = std::min(event.Propertie_Keys.size(), event.Propertie_Values.size());
            for (size_t i = 0; i < count; ++i)
                properties.emplace_back(event.Propertie_Keys[i], event.Propertie_Values[i]);
            events.emplace_back(std::move(properties));
        }
    }
    TakeOver(formerFile, preferences, events);
    return events;
}

void KeepLostEvents(const Value::List& events, Preferences& preferences) {
    if (events.empty()) return preferences.Delete(LostBatchesKey);
    AnalyticsLocalBatch batch;
    for (const Value& event : events) {
        AnalyticsLocalEvent& saved = batch.LocalLostBatch.emplace_back();
        // The name also lies among the pairs below, and loading restores it from there; `Name` is
        // not read back.
        if (const Value* name = event.Find("event_name")) saved.Name = name->Text();
        // Needs an event that is a map. TakeOver keeps to this by passing over other entries of
        // the former file.
        for (const auto& [key, value] : *event.As<Value::Map>()) {
            saved.Propertie_Keys.push_back(key);
            saved.Propertie_Values.push_back(TextOf(value));
        }
    }
    preferences.SetText(LostBatchesKey, ToJson(AnalyticsLocalBatches{{std::move(batch)}}));
}

}  // namespace vantrel
