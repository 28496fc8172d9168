#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "framework/attribution/attribution_sdk.h"
#include "framework/core/base_service.h"

namespace vantrel {

/// Who or what has brought the player: keeps what the attribution service answers for those who ask later.
class AppsFlyerService : public ConfiguredService<AppsFlyerConfig> {
public:
    using Callback = std::function<void(const ResultOf<Value::Map>&)>;

    explicit AppsFlyerService(std::shared_ptr<IAttributionSdk> sdk) : _sdk(std::move(sdk)) {}

    /// The id of this installation; empty while it is unknown.
    std::string AppsFlyerId() const { return IsInitialized() ? _sdk->DeviceId() : std::string(); }
    /// The same service, for those who tell it what the player does.
    std::shared_ptr<ITrackingSdk> Tracking() const { return _sdk; }

    /// Tells where the player came from. At once when it is known; otherwise with each answer that still
    /// comes, and only whoever asked last hears of it.
    void GetAppsFlyerConversionData(Callback callback) { _conversionData.Ask(std::move(callback)); }
    /// Tells the same of the last link that has opened the game.
    void GetAppsFlyerAttributions(Callback callback) { _attributionData.Ask(std::move(callback)); }

    /// Makes a link that brings these values along, for friends of the player.
    void GenerateInviteLink(const std::map<std::string, std::string>& parameters);
    Event<const std::string&> OnLinkGenerated, OnLinkGeneratedFailure;

    /// What is known of the links of this run, each a map; the oldest first.
    const std::vector<Value>& DeepLinkEventsArgsList() const { return _deepLinkEventsArgsList; }
    Event<> OnDeepLinkListUpdated;

    void Dispose() override;

protected:
    void Initialize() override;

private:
    struct Answer {
        std::optional<ResultOf<Value::Map>> data;
        Callback callback;

        void Ask(Callback onAnswer);
        void Take(const ResultOf<Value::Map>& news);
    };

    void AddDeepLink(const DeepLinkEventArgs& args);

    const std::shared_ptr<IAttributionSdk> _sdk;
    Answer _conversionData, _attributionData;
    std::vector<Value> _deepLinkEventsArgsList;
};

}  // namespace vantrel
