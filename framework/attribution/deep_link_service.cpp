/*
 * Collects the links that open the game and answers questions about them, at once or later. A
 * waiting question is a searcher in a list; each new link, each new piece of attribution data and
 * each new question sends the whole list through everything known so far. Initialize covers links
 * that come while the game runs, Start the one that is already there. The `TryGet` methods look at
 * the links alone and leave the searchers untouched.
 */
#include "framework/attribution/deep_link_service.h"

#include "engine/device/device.h"
#include "engine/device/link_value.h"
#include "framework/attribution/apps_flyer_service.h"
#include "framework/core/debugger.h"

namespace vantrel {

namespace {

// `front()` relies on the callers here searching for exactly one key, and on an answer coming only
// when all keys have a value.
LinkValueSearcher::Callback OnlyOne(DeepLinkService::ValueCallback callback) {
    return [callback = std::move(callback)](const std::vector<std::string>& values) {
        callback(values.front());
    };
}

}  // namespace

void DeepLinkService::Initialize() {
    Listen(_device.OnLaunchUrl, [this](const std::string&) {
        // The link is stored and searched before the event goes out, so that listeners who call
        // TryGetValueAbout already see the new one.
        UpdateLinkParameters();
        OnDeepLinkActivated.Raise();
    });
}

void DeepLinkService::Start() {
    UpdateLinkParameters();
    // The attribution service is optional; without it the links are still searched.
    if (auto* attribution = GetService<AppsFlyerService>())
        Listen(attribution->OnDeepLinkListUpdated, [this] { Search(); });
}

void DeepLinkService::UpdateLinkParameters() {
    const std::string& link = _device.LaunchUrl();
    if (link.empty()) return;
    Debugger::Log("[Service][DeepLink] this UpdateLinkParameters " + link);
    _links.push_back(link);
    Search();
}

void DeepLinkService::Search() {
    const auto* attribution = GetService<AppsFlyerService>();
    // Whoever finds something may start another search, so the lists may grow meanwhile.
    for (size_t i = 0; i < _valueSearchers.size(); ++i) {
        // Links come before attribution data, so when both know a key the value in the link is the
        // one told. The sizes are read anew at each step, which lets a searcher added by a
        // callback have its turn in the same pass.
        for (size_t link = 0; link < _links.size(); ++link) _valueSearchers[i].SearchInQuery(_links[link]);
        for (size_t link = 0; attribution && link < attribution->DeepLinkEventsArgsList().size(); ++link)
            _valueSearchers[i].SearchInEventArgs(attribution->DeepLinkEventsArgsList()[link]);
    }
}

void DeepLinkService::GetValueByKeyAsync(std::string key, ValueCallback callback) {
    GetValuesByKeysAndHierarchyAsync(OnlyOne(std::move(callback)), {}, {std::move(key)});
}

void DeepLinkService::GetValuesByKeysAsync(ValuesCallback callback, std::vector<std::string> keys) {
    GetValuesByKeysAndHierarchyAsync(std::move(callback), {}, std::move(keys));
}

void DeepLinkService::GetValueByKeyHierarchyAsync(ValueCallback callback, std::vector<std::string> hierarchy,
                                                  std::string key) {
    GetValuesByKeysAndHierarchyAsync(OnlyOne(std::move(callback)), std::move(hierarchy), {std::move(key)});
}

void DeepLinkService::GetValuesByKeysAndHierarchyAsync(ValuesCallback callback,
                                                       std::vector<std::string> hierarchy,
                                                       std::vector<std::string> keys) {
    // Must be in the list before Search, which walks that list. If the value is already known, the
    // callback runs before this method returns.
    _valueSearchers.emplace_back(std::move(hierarchy), std::move(keys), std::move(callback));
    Search();
}

bool DeepLinkService::TryGetValue(const std::string& key, std::string& value) const {
    value.clear();
    // Stops at the first value that is not empty, so a link without the key, or with nothing
    // behind it, is passed over. On failure the caller's `value` is left empty.
    for (size_t i = 0; i < _links.size() && value.empty(); ++i) value = LinkValue(_links[i], key);
    return !value.empty();
}

bool DeepLinkService::TryGetValueAbout(std::string_view topic, const std::string& key,
                                       std::string& value) const {
    // Looks at the newest link only and never falls back to older ones. The topic may stand
    // anywhere in its text. The test for an empty list has to come first, since `back()` needs an
    // element.
    const bool isAboutIt = !_links.empty() && _links.back().find(topic) != std::string::npos;
    value = isAboutIt ? LinkValue(_links.back(), key) : std::string();
    return !value.empty();
}

}  // namespace vantrel
