#pragma once

#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/records/type_of.h"
#include "framework/core/result.h"

namespace vantrel {

/// What the game was started with, as pairs: "-level 12" gives the key "level" the value "12". A key without
/// a value counts for nothing. To ask for a value that is not there, or that is no such value, throws.
class CommandLineArgsUtils {
public:
    /// Fails when a key comes twice.
    Result Initialize(const std::vector<std::string>& arguments);

    bool TryGetStringValue(const std::string& key, std::string& value) const;
    const std::string& GetStringValue(const std::string& key) const {
        Note("string", key);
        return _args.at(key);
    }
    /// Whether the value is true. False also without the key.
    bool GetBoolValue(const std::string& key) const;
    int GetIntNumber(const std::string& key) const;
    /// The value as a member of an enumeration. The letter case does not count.
    template <class E>
    E GetEnumValue(const std::string& key) const {
        Note("enum", key);
        for (const EnumInfo::Name& name : static_cast<const EnumInfo&>(TypeOf<E>()).names) {
            if (AreAlike(name.name, _args.at(key))) return static_cast<E>(name.value);
        }
        throw std::invalid_argument(key + " has no such value");
    }

private:
    static void Note(const char* kind, const std::string& key);
    /// Whether two texts are the same but for the letter case.
    static bool AreAlike(std::string_view a, std::string_view b);

    std::map<std::string, std::string> _args;
};

}  // namespace vantrel
