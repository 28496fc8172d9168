#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/attribution/link_value_searcher.h"
#include "framework/core/base_service.h"

namespace vantrel {

class Device;

/// What the links say that have opened the game. It can be looked up at once, or waited for: a link may still
/// come, and so may what the attribution service knows of it.
class DeepLinkService : public BaseService {
public:
    using ValueCallback = std::function<void(const std::string&)>;
    using ValuesCallback = LinkValueSearcher::Callback;

    explicit DeepLinkService(Device& device) : _device(device) {}

    /// Reads the link that has opened the game.
    void Start();

    /// Calls once with the value that links have under a key, see `LinkValueSearcher`.
    void GetValueByKeyAsync(std::string key, ValueCallback callback);
    void GetValuesByKeysAsync(ValuesCallback callback, std::vector<std::string> keys);
    void GetValueByKeyHierarchyAsync(ValueCallback callback, std::vector<std::string> hierarchy,
                                     std::string key);
    void GetValuesByKeysAndHierarchyAsync(ValuesCallback callback, std::vector<std::string> hierarchy,
                                          std::vector<std::string> keys);

    /// The value under a key in the links themselves; the first link that says anything counts.
    bool TryGetValue(const std::string& key, std::string& value) const;
    /// The value under a key in the last link, and only when that is about the topic. Links of one run may
    /// bring different things under the same key.
    bool TryGetValueAbout(std::string_view topic, const std::string& key, std::string& value) const;
    /// Raised when another link has come while the game runs.
    Event<> OnDeepLinkActivated;

protected:
    void Initialize() override;

private:
    void UpdateLinkParameters();
    void Search();

    Device& _device;
    std::vector<std::string> _links;  ///< of this run, oldest first
    std::vector<LinkValueSearcher> _valueSearchers;
};

}  // namespace vantrel
