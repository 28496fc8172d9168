#include "framework/client/parts.h"

#include <algorithm>

#include "engine/runtime/runtime.h"

namespace vantrel {

Preferences& Parts::PreferencesOf(Runtime& runtime) { return runtime.preferences; }

void Parts::Inject(Runtime& runtime, ServiceResolver& services) const {
    for (std::vector<Part> parts : {_services, _features}) {
        std::ranges::stable_sort(parts, [](const Part& a, const Part& b) { return a.order < b.order; });
        for (const Part& part : parts) part.inject(runtime, services);
    }
}

}  // namespace vantrel
