#include "framework/popups/popup_options.h"

#include <algorithm>

namespace vantrel {

bool PopupOptions::IsAllowedOnState(int stateId) const {
    return _allowedStates.empty() || std::ranges::any_of(_allowedStates, [&](const StateChecker& state) {
               return state.allowedState == stateId && (!state.checker || state.checker());
           });
}

std::string PopupOptions::DescribeAllowedStates() const {
    std::string text = "Popup allowed in states: ";
    for (const StateChecker& state : _allowedStates) text += std::to_string(state.allowedState) + "; ";
    return text;
}

std::shared_ptr<const PopupOptions> PopupOptionsLibrary::GetPopupSettings(std::type_index view) {
    auto& options = _options[view];
    if (!options) options = std::make_shared<PopupOptions>();
    return options;
}

}  // namespace vantrel
