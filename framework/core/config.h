#pragma once

#include <boost/describe/class.hpp>

namespace vantrel {

// Configuration assets are records in content/config. The base of a record decides in which folder its file
// lies.

struct BaseConfig {
    bool KillSwitch = false;
    bool IsEnabled = true;

    /// Whether a service may run: each of the two switches it off.
    bool IsOn() const { return IsEnabled && !KillSwitch; }
};
BOOST_DESCRIBE_STRUCT(BaseConfig, (), (KillSwitch, IsEnabled))

/// The base of a configuration that has a file for each environment: content/config/production/….json.
struct BaseServiceConfig : BaseConfig {};
BOOST_DESCRIBE_STRUCT(BaseServiceConfig, (BaseConfig), ())

/// The base of a configuration that is the same for all environments: content/config/Common/.
struct BaseCommonServiceConfig : BaseConfig {};
BOOST_DESCRIBE_STRUCT(BaseCommonServiceConfig, (BaseConfig), ())

/// The base of a feature's configuration: content/config/FeatureConfigs/.
struct BaseFeatureConfig : BaseConfig {};
BOOST_DESCRIBE_STRUCT(BaseFeatureConfig, (BaseConfig), ())

/// The base of a configuration for the level editor: content/config/EditorConfig/.
struct EditorDomainConfig : BaseConfig {};
BOOST_DESCRIBE_STRUCT(EditorDomainConfig, (BaseConfig), ())

}  // namespace vantrel
