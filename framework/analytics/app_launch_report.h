#pragma once

#include <string>

#include "framework/core/base_service.h"

namespace vantrel {

struct AnalyticAppLaunchEventConfig : BaseServiceConfig {
    std::string ServerUrl;  ///< empty for no report; "{server}" stands for the game's own server
};
BOOST_DESCRIBE_STRUCT(AnalyticAppLaunchEventConfig, (BaseServiceConfig), (ServerUrl))

/// Tells of each start, before anybody signs in, so that starts which end early are counted too. Once: nobody
/// waits for the answer.
class AppLaunchReport : public ConfiguredService<AnalyticAppLaunchEventConfig> {
public:
    explicit AppLaunchReport(std::string server) : _server(std::move(server)) {}

protected:
    void Initialize() override;

private:
    const std::string _server;
};

}  // namespace vantrel
