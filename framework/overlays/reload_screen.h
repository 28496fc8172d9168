#pragma once

#include <string>

#include "framework/core/base_service.h"

namespace vantrel {

struct ReloadScreenServiceConfig : BaseCommonServiceConfig {
    std::string reloadScreen = "ReloadScreen";  ///< the view file
};
BOOST_DESCRIBE_STRUCT(ReloadScreenServiceConfig, (BaseCommonServiceConfig), (reloadScreen))

/// Covers the screen while the game starts anew.
class ReloadScreenService : public ConfiguredService<ReloadScreenServiceConfig> {
public:
    void Show();
};

}  // namespace vantrel
