#pragma once

#include <string>

#include "framework/core/base_service.h"

namespace vantrel {

struct AnalyticAppLaunchEventConfig : BaseServiceConfig {
    std::string ServerUrl;  ///< empty for no report; "{server}" stands for the game's own server
};
BOOST_DESCRIBE_STRUCT(AnalyticAppLaunchEventConfig, (BaseServiceConfig), (ServerUrl))

/// Reports each start, before anybody signs in, so that starts which end early are counted too. It is sent
/// once, and nobody waits for the answer.
class AnalyticAppLaunchedEventHandler : public ConfiguredService<AnalyticAppLaunchEventConfig> {
public:
    /// `fbuid` is the player's id in the friends network, empty for a guest.
    AnalyticAppLaunchedEventHandler(std::string server, std::string fbuid)
        : _server(std::move(server)), _fbuid(std::move(fbuid)) {}

protected:
    void Initialize() override;

private:
    const std::string _server, _fbuid;
};

}  // namespace vantrel
