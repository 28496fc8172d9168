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
class IDeepLinkService : public BaseService {
public:
    using ValueCallback = std::function<void(const std::string&)>;
    using ValuesCallback = LinkValueSearcher::Callback;

    /// Reads the link that has opened the game.
    virtual void Start() = 0;

    /// These call once, see `LinkValueSearcher`.
    virtual void GetValueByKeyAsync(std::string key, ValueCallback callback) = 0;
    virtual void GetValuesByKeysAsync(ValuesCallback callback, std::vector<std::string> keys) = 0;
    virtual void GetValueByKeyHierarchyAsync(ValueCallback callback, std::vector<std::string> hierarchy,
                                             std::string key) = 0;
    virtual void GetValuesByKeysAndHierarchyAsync(ValuesCallback callback, std::vector<std::string> hierarchy,
                                                  std::vector<std::string> keys) = 0;

    /// What the links themselves say; the first that says anything counts.
    virtual bool TryGetValue(const std::string& key, std::string& value) const = 0;
    /// The same, but only from the last link, and only when that is about the topic. Links of one run may
    /// bring different things under the same key.
    virtual bool TryGetValueAbout(std::string_view topic, const std::string& key,
                                  std::string& value) const = 0;
    /// Another link has come while the game runs.
    Event<> OnDeepLinkActivated;
};

class DeepLinkService : public IDeepLinkService {
public:
    explicit DeepLinkService(Device& device) : _device(device) {}

    void Start() override;
    void GetValueByKeyAsync(std::string key, ValueCallback callback) override;
    void GetValuesByKeysAsync(ValuesCallback callback, std::vector<std::string> keys) override;
    void GetValueByKeyHierarchyAsync(ValueCallback callback, std::vector<std::string> hierarchy,
                                     std::string key) override;
    void GetValuesByKeysAndHierarchyAsync(ValuesCallback callback, std::vector<std::string> hierarchy,
                                          std::vector<std::string> keys) override;
    bool TryGetValue(const std::string& key, std::string& value) const override;
    bool TryGetValueAbout(std::string_view topic, const std::string& key, std::string& value) const override;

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
