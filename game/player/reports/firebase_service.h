#pragma once

#include <filesystem>

#include "engine/base/event.h"
#include "framework/core/base_service.h"

namespace vantrel {

struct FirebaseServiceConfig : BaseCommonServiceConfig {
    bool SendClientLogs = false;
};
BOOST_DESCRIBE_STRUCT(FirebaseServiceConfig, (BaseCommonServiceConfig), (SendClientLogs))

/// Writes into the report of a crash who played and what the log said last. The report waits in the player's
/// data folder, and the next start sends it.
class FirebaseService : public ConfiguredService<FirebaseServiceConfig> {
public:
    void Dispose() override;

protected:
    void Initialize() override;

private:
    void TellLastCrash(const std::filesystem::path& file) const;
};

}  // namespace vantrel
