#pragma once

#include <string>

#include "framework/core/base_service.h"

namespace vantrel {

class BaseView;

struct ReloadScreenServiceConfig : BaseCommonServiceConfig {
    std::string reloadScreen = "ReloadScreen";  ///< the view file
};
BOOST_DESCRIBE_STRUCT(ReloadScreenServiceConfig, (BaseCommonServiceConfig), (reloadScreen))

/// Covers the screen while the game starts anew.
class ReloadScreenService : public ConfiguredService<ReloadScreenServiceConfig> {
public:
    /// Shows the screen. It outlives the scene; whoever shows it takes it away. None without a view.
    BaseView* Show();
};

}  // namespace vantrel
