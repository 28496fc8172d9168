#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/records/color.h"

namespace vantrel {

/// How a picture is put on the screen, as values by name. Each drawable has its own copy, so to change one
/// image changes no other.
///
/// The renderer knows two names: "_Grey" takes the colour away (1 leaves none), and "_Light" (1) adds the
/// picture to what lies behind, as a glow does. All others are only kept.
class Material {
public:
    bool IsPlain() const { return _floats.empty(); }
    float GetFloat(std::string_view name) const {
        const auto found = _floats.find(name);
        return found == _floats.end() ? 0 : found->second;
    }
    void SetFloat(std::string_view name, float value) { _floats[std::string(name)] = value; }

private:
    std::map<std::string, float, std::less<>> _floats;

    BOOST_DESCRIBE_CLASS(Material, (), (), (), (_floats))
};

}  // namespace vantrel
