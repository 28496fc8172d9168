#pragma once

#include <string>

#include <boost/describe/class.hpp>

namespace vantrel {

/// The root asset that describes the build.
struct ClientConfig {
    int BuildID = 0;
    int StateDelayFrames = 0;  ///< frames that every change of state waits between its steps
    bool SkipStateOutTransition = false;
    std::string _uniqueID;  ///< the branch from which it was built
    bool ForceEnableOperationQueueLogs = false;

    /// Whether it was built from a branch that is neither "main" nor a release.
    bool IsCustomBuild() const;
};
BOOST_DESCRIBE_STRUCT(ClientConfig, (),
                      (BuildID, StateDelayFrames, SkipStateOutTransition, _uniqueID,
                       ForceEnableOperationQueueLogs))

}  // namespace vantrel
