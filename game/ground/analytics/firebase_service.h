#pragma once

#include <filesystem>
#include <string>

#include "engine/base/event.h"
#include "framework/core/base_service.h"

namespace vantrel {

enum class FireBaseInitializationStatus { Success = 0, Failed = 1, Wait = 2 };

struct FirebaseServiceConfig : BaseCommonServiceConfig {
    bool SendClientLogs = false;
    bool AllowPushNotifications = false;  ///< kept beside it for the phones' builds; the game doesn't ask
};
BOOST_DESCRIBE_STRUCT(FirebaseServiceConfig, (BaseCommonServiceConfig),
                      (SendClientLogs, AllowPushNotifications))

/// Writes into the report of a crash who played and what the log said last. The report waits in the player's
/// data folder, and the next start sends it. Games from the Amazon store have nobody to send it to: there
/// the service waits for ever.
class FirebaseService : public ConfiguredService<FirebaseServiceConfig> {
public:
    FireBaseInitializationStatus Status() const { return _status; }
    /// Raised once, in a frame after the start.
    Event<> OnInitialized;

    /// Says who plays. That is kept until the service is ready.
    void SetCrashlyticsUserId(std::string identifier);

protected:
    void Initialize() override;

private:
    void TellLastCrash(const std::filesystem::path& file) const;
    void ForwardLogs();

    FireBaseInitializationStatus _status = FireBaseInitializationStatus::Wait;
    std::string _identifier;
};

}  // namespace vantrel
