#pragma once

#include <string>

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

namespace vantrel {

class Preferences;

/// Which servers and settings this launch uses. The names are also those of the configuration folders.
enum class Environment { development = 0, integration = 1, qa = 2, staging = 3, production = 4 };
BOOST_DESCRIBE_ENUM(Environment, development, integration, qa, staging, production)

std::string EnvironmentName(Environment environment);

/// The root asset that says for which environment the build was made.
struct EnvironmentConfig {
    Environment _environment = Environment::production;
};
BOOST_DESCRIBE_STRUCT(EnvironmentConfig, (), (_environment))

/// The environment that a developer has chosen on this device, else the one of the build.
Environment GetEnvironment(const EnvironmentConfig& build, const Preferences& preferences);

/// Chooses the environment for the next start.
void SetEnvironment(Environment environment, Preferences& preferences);

}  // namespace vantrel
