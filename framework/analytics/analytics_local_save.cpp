#include "framework/analytics/analytics_local_save.h"

#include <algorithm>
#include <array>

#include "engine/base/contains.h"
#include "engine/records/json.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"
#include "framework/analytics/analytics_events.h"
#include "framework/core/debugger.h"
#include "framework/core/enum_names.h"

namespace vantrel {

namespace {

constexpr std::string_view ANALYTICS_LOST_BATCHES_KEY = "analytics_lost_batches";

struct AnalyticsLocalEvent {
    std::string Name;
    std::vector<std::string> Propertie_Keys, Propertie_Values;  ///< a pair at each place
};
BOOST_DESCRIBE_STRUCT(AnalyticsLocalEvent, (), (Name, Propertie_Keys, Propertie_Values))

struct AnalyticsLocalBatch {
    std::vector<AnalyticsLocalEvent> LocalLostBatch;

    static constexpr FieldNote fieldNotes[] = {{.field = "LocalLostBatch", .most = 1'000'000}};
};
BOOST_DESCRIBE_STRUCT(AnalyticsLocalBatch, (), (LocalLostBatch))

struct AnalyticsLocalBatches {
    std::vector<AnalyticsLocalBatch> LocalLostBatches;

    static constexpr FieldNote fieldNotes[] = {{.field = "LocalLostBatches", .most = 1'000'000}};
};
BOOST_DESCRIBE_STRUCT(AnalyticsLocalBatches, (), (LocalLostBatches))

/// Half of all events are of these kinds, and the other events also show where the player was.
bool IsOfLittleWorth(const Value& event) {
    static const std::array kinds{EnumName(EventName::popup_loaded), EnumName(EventName::popup_closed),
                                  EnumName(EventName::btn_pressed)};
    const Value* name = event.Find("event_name");
    return name && Contains(kinds, name->Text());
}

std::string TextOf(const Value& value) {
    if (value.IsNone()) return {};
    if (const bool* isTrue = value.As<bool>()) return *isTrue ? "True" : "False";
    return value.As<std::string>() ? std::string(value.Text()) : ToJson(value);
}

std::string StoredForm(const Value::List& events) {
    AnalyticsLocalBatch batch;
    for (const Value& event : events) {
        AnalyticsLocalEvent& kept = batch.LocalLostBatch.emplace_back();
        if (const Value* name = event.Find("event_name")) kept.Name = name->Text();
        for (const auto& [key, value] : *event.As<Value::Map>()) {
            kept.Propertie_Keys.push_back(key);
            kept.Propertie_Values.push_back(TextOf(value));
        }
    }
    return ToJson(batch);
}

}  // namespace

AnalyticsLocalSave::AnalyticsLocalSave(Preferences& preferences, const std::filesystem::path& formerFile)
    : _preferences(preferences) {
    Load();
    TakeOver(formerFile);
}

void AnalyticsLocalSave::Load() {
    const std::string text = _preferences.GetText(ANALYTICS_LOST_BATCHES_KEY);
    AnalyticsLocalBatches saved;
    std::string error;
    if (!text.empty() && !FromSaved(text, saved, &error))
        Debugger::LogError("[Analytics] the events of the last run cannot be read", error);
    for (const AnalyticsLocalBatch& batch : saved.LocalLostBatches) {
        Value::List events;
        for (const AnalyticsLocalEvent& event : batch.LocalLostBatch) {
            Value::Map properties;
            const size_t count = std::min(event.Propertie_Keys.size(), event.Propertie_Values.size());
            for (size_t i = 0; i < count; ++i)
                properties.emplace_back(event.Propertie_Keys[i], event.Propertie_Values[i]);
            events.emplace_back(std::move(properties));
        }
        Add(std::move(events));
    }
}

void AnalyticsLocalSave::TakeOver(const std::filesystem::path& formerFile) {
    const auto text = ReadFile(formerFile);
    if (!text) return;
    Value former;
    if (FromJson(*text, former) && former.As<Value::List>()) {
        auto& events = *former.As<Value::List>();
        std::erase_if(events, [](const Value& event) { return !event.As<Value::Map>(); });
        SaveBatch(std::move(events));
    }
    std::error_code ignored;
    if (_preferences.SaveNow()) std::filesystem::remove(formerFile, ignored);
}

void AnalyticsLocalSave::Add(Value::List events) {
    std::string stored = StoredForm(events);
    _lostBatches.push_back(std::make_shared<LostBatch>(LostBatch{std::move(events), std::move(stored)}));
}

AnalyticsLocalSave::Batch AnalyticsLocalSave::SaveBatch(Value::List events) {
    if (events.empty()) return nullptr;
    Add(std::move(events));
    Batch batch = _lostBatches.back();
    MakeRoom();
    Write();
    return batch;
}

void AnalyticsLocalSave::MakeRoom() {
    size_t count = 0;
    for (const Batch& batch : _lostBatches) count += batch->events.size();
    for (size_t i = 0; count > MaxEvents && i < _lostBatches.size(); ++i) {
        LostBatch& batch = *_lostBatches[i];
        const size_t gone = std::erase_if(batch.events, IsOfLittleWorth);
        if (gone > 0) batch.stored = StoredForm(batch.events);
        count -= gone;
    }
    std::erase_if(_lostBatches, [](const Batch& batch) { return batch->events.empty(); });
    for (; count > MaxEvents && _lostBatches.size() > 1; _lostBatches.erase(_lostBatches.begin()))
        count -= _lostBatches.front()->events.size();
}

void AnalyticsLocalSave::DeleteBatch(const Batch& batch) {
    std::erase(_lostBatches, batch);
    Write();
}

void AnalyticsLocalSave::Write() {
    if (_lostBatches.empty()) return _preferences.Delete(ANALYTICS_LOST_BATCHES_KEY);
    std::string text = R"({"LocalLostBatches":[)";
    size_t length = text.size() + 1;
    for (const Batch& batch : _lostBatches) length += batch->stored.size() + 1;
    text.reserve(length);
    for (const Batch& batch : _lostBatches) (text += batch->stored) += ',';
    text.back() = ']';
    _preferences.SetText(ANALYTICS_LOST_BATCHES_KEY, std::move(text += "}"));
}

}  // namespace vantrel
