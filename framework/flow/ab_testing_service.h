#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "framework/core/base_service.h"

namespace vantrel {

class Preferences;

/// Answers whether the flag of a name is on. Flags that have arrived in this run count; until then, for
/// callers who allow it, those of the run before. An unknown flag is off.
class ABTestingService : public BaseService {
public:
    explicit ABTestingService(Preferences& preferences) : _preferences(preferences) {}

    void InitFlags(std::map<std::string, bool> flags);
    bool FlagEnabled(std::string_view flag, bool useCache) const;

private:
    Preferences& _preferences;
    std::optional<std::map<std::string, bool>> _flags;
};

}  // namespace vantrel
