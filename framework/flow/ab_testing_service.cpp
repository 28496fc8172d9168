/*
 * Keeps the feature flags of this run in memory and a JSON copy of them in the preferences.
 * InitFlags writes both, and FlagEnabled answers from memory as soon as that has been filled.
 * Before that it parses the stored copy again on each call, if the caller allows it.
 */
#include "framework/flow/ab_testing_service.h"

#include "engine/records/json.h"
#include "engine/storage/preferences.h"
#include "framework/core/debugger.h"

namespace vantrel {

namespace {

constexpr std::string_view SavedFlags = "ab_testing_saved_flags";

struct FeatureFlag {
    std::string Key;
    bool Value = false;
};
BOOST_DESCRIBE_STRUCT(FeatureFlag, (), (Key, Value))

struct FeatureFlags {
    std::vector<FeatureFlag> Flags;
};
BOOST_DESCRIBE_STRUCT(FeatureFlags, (), (Flags))

}  // namespace

void ABTestingService::InitFlags(std::map<std::string, bool> flags) {
    FeatureFlags saved;
    for (const auto& [key, value] : flags) saved.Flags.push_back({key, value});
    _flags = std::move(flags);
    _preferences.SetText(SavedFlags, ToJson(saved));
    _preferences.Save();
}

bool ABTestingService::FlagEnabled(std::string_view flag, bool useCache) const {
    // An empty map that was handed in counts as arrived too: each flag is then off, whatever is
    // stored.
    if (_flags) {
        const auto found = _flags->find(std::string(flag));
        return found != _flags->end() && found->second;
    }
    const std::string savedValue = useCache ? _preferences.GetText(SavedFlags) : "";
    if (savedValue.empty()) return false;
    FeatureFlags saved;
    std::string error;
    // Stored text that can't be parsed is logged and reads as off, so a damaged copy never stops
    // the caller.
    if (!FromJson(savedValue, saved, &error)) {
        Debugger::LogError(
            "ABTestingService.FlagEnabled can't parse savedValue to flags",
            "Message: " + error + ", savedValue: " + savedValue + ", flag " + std::string(flag));
        return false;
    }
    for (const FeatureFlag& entry : saved.Flags) {
        if (entry.Key == flag) return entry.Value;
    }
    return false;
}

}  // namespace vantrel
