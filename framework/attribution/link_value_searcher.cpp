#include "framework/attribution/link_value_searcher.h"

#include "engine/device/link_value.h"
#include "engine/records/json.h"
#include "framework/core/debugger.h"

namespace vantrel {

namespace {

std::string TextIn(const Value& map, const std::string& key) {
    const Value* value = map.Find(key);
    if (!value || value->IsNone()) return {};
    const auto* text = value->As<std::string>();
    if (text && text->empty()) Debugger::LogError("[Service][DeepLink] GetValue, value.IsNullOrEmpty()", key);
    return text ? *text : ToJson(*value);
}

}  // namespace

void LinkValueSearcher::SearchInQuery(const std::string& link) {
    Search([&](const std::string& key) { return LinkValue(link, key); });
}

void LinkValueSearcher::SearchInEventArgs(const Value& deepLink) {
    if (!_callback) return;
    if (const Value* args = TryGetArgs(deepLink))
        Search([&](const std::string& key) { return TextIn(*args, key); });
}

const Value* LinkValueSearcher::TryGetArgs(const Value& deepLink) const {
    if (_hierarchy.empty()) return &deepLink;
    for (const std::string& name : _hierarchy) {
        const Value* args = deepLink.Find(name);
        if (!args) continue;
        if (args->As<Value::Map>()) return args;
        Debugger::LogError(args->IsNone() ? "[Service][DeepLink] TryGetArgs, pair.Value == null"
                                          : "[Service][DeepLink] TryGetArgs, outArgs == null",
                           name);
        return nullptr;
    }
    return nullptr;
}

void LinkValueSearcher::Search(const std::function<std::string(const std::string& key)>& find) {
    if (!_callback) return;
    std::vector<std::string> values;
    for (const std::string& key : _keys) {
        values.push_back(find(key));
        if (values.back().empty()) return;
    }
    // Whoever is told may start another search, and this object may then lie elsewhere.
    const Callback callback = std::exchange(_callback, {});
    callback(values);
}

}  // namespace vantrel
