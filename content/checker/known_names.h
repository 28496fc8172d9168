#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/records/value.h"

namespace vantrel {

/// The names of all that settings and views may refer to: pictures, sounds, levels, products …
///
/// A reference is known by its key; a new key needs its row in the source.
class KnownNames {
public:
    explicit KnownNames(const std::filesystem::path& content);

    bool Has(std::string_view kind, std::string_view name) const;
    /// The names in an entry that do not exist, each as "there is no sound called …".
    std::vector<std::string> Missing(const Value::Map::value_type& entry) const;

private:
    std::map<std::string_view, std::set<std::string, std::less<>>> _names;  ///< by kind
};

}  // namespace vantrel
