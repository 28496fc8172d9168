#include "engine/animation/animator.h"

namespace vantrel {

void Animator::SetBool(std::string_view name, bool value) {
    if (GetBool(name) == value) return;
    _bools.insert_or_assign(std::string(name), value);
    _next = value ? std::string(name) : "Not" + std::string(name);
}

bool Animator::GetBool(std::string_view name) const {
    const auto found = _bools.find(name);
    return found != _bools.end() && found->second;
}

}  // namespace vantrel
