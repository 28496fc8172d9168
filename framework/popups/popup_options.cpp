#include "framework/popups/popup_options.h"

#include <algorithm>

namespace vantrel {

bool PopupOptions::IsAllowedOnState(int stateId) const {
    return AllowedStates.empty() || std::ranges::any_of(AllowedStates, [&](const AllowedState& allowed) {
               return allowed.state == stateId && (!allowed.checker || allowed.checker());
           });
}

std::string PopupOptions::DescribeAllowedStates() const {
    std::string text = "Popup allowed in states: ";
    for (const AllowedState& allowed : AllowedStates) text += std::to_string(allowed.state) + "; ";
    return text;
}

std::shared_ptr<const PopupOptions> PopupOptionsLibrary::GetPopupSettings(std::type_index view) {
    auto& options = _options[view];
    if (!options) options = std::make_shared<PopupOptions>();
    return options;
}

}  // namespace vantrel
