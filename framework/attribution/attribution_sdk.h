#pragma once

#include <map>
#include <string>

#include "engine/base/event.h"
#include "framework/attribution/tracking_sdk.h"
#include "framework/core/config.h"
#include "framework/core/result.h"

namespace vantrel {

struct AppsFlyerConfig : BaseServiceConfig {
    bool IsDebug = false;
    std::string AppId, DevKey;
    std::string InviteLinkId;  ///< what all links that invite somebody are made from

    static constexpr FieldNote fieldNotes[] = {{"DevKey", Secret}};
};
BOOST_DESCRIBE_STRUCT(AppsFlyerConfig, (BaseServiceConfig), (IsDebug, AppId, DevKey, InviteLinkId))

enum class DeepLinkStatus { FOUND = 0, NOT_FOUND = 1, ERROR = 2 };
BOOST_DESCRIBE_ENUM(DeepLinkStatus, FOUND, NOT_FOUND, ERROR)
enum class DeepLinkError { TIMEOUT = 0, NETWORK = 1, HTTP_STATUS_CODE = 2, UNEXPECTED = 3 };
BOOST_DESCRIBE_ENUM(DeepLinkError, TIMEOUT, NETWORK, HTTP_STATUS_CODE, UNEXPECTED)

/// What the service has found out about a link that has opened the game.
struct DeepLinkEventArgs {
    DeepLinkStatus status = DeepLinkStatus::FOUND;
    DeepLinkError error = DeepLinkError::UNEXPECTED;  ///< only for an error
    Value deepLink;                                   ///< a map, when there is anything
};

/// The outside service that knows which link or campaign has brought a player. Its answers come in a later
/// frame than the call.
class IAttributionSdk : public ITrackingSdk {
public:
    virtual void Start(const AppsFlyerConfig& config) = 0;
    /// An id that stays the same for as long as the game is installed; empty while it is unknown.
    virtual std::string DeviceId() const = 0;
    virtual void GenerateInviteLink(const std::map<std::string, std::string>& parameters) = 0;

    /// Tells where the player came from when the game was installed.
    Event<const ResultOf<Value::Map>&> OnConversionData;
    /// Tells where a link that has opened the game came from.
    Event<const ResultOf<Value::Map>&> OnAppOpenAttribution;
    Event<const DeepLinkEventArgs&> OnDeepLinkReceivedEvent;
    Event<const ResultOf<std::string>&> OnInviteLinkGenerated;
};

}  // namespace vantrel
