#include "framework/popups/popup_options.h"

#include <algorithm>
#include <set>

#include "framework/core/enum_names.h"

namespace vantrel {

bool PopupOptions::IsAllowedOnState(int stateId) const {
    return AllowedStates.empty() || std::ranges::any_of(AllowedStates, [&](const StateChecker& state) {
               return state.AllowedState == stateId && (!state.checker || state.checker());
           });
}

std::string PopupOptions::DescribeAllowedStates() const {
    std::string text = "Popup allowed in states: ";
    for (const StateChecker& state : AllowedStates) text += std::to_string(state.AllowedState) + "; ";
    return text;
}

std::string PopupOptions::ToString() const {
    std::string text = "PopupOptions:\n_allowedStates.Count: " + std::to_string(AllowedStates.size());
    for (const auto& [name, isOn] : {std::pair("AllowedClosingByHotkey", AllowedClosingByHotkey),
                                     {"IsBlockerTransparent", IsBlockerTransparent},
                                     {"CloseOnBlockerClick", CloseOnBlockerClick},
                                     {"CreateBlocker", CreateBlocker}})
        text += " " + std::string(name) + (isOn ? ": True" : ": False");
    text += " Priority: " + std::to_string(Priority);
    text += " CloseReaction: " + std::string(EnumName(CloseReaction));
    if (!PopupMusic.empty()) text += " PopupMusic: " + PopupMusic;
    if (OverrideSortingLayerName)
        text += " OverrideSortingLayerName: " + std::string(EnumName(*OverrideSortingLayerName));
    return text;
}

bool PopupOptions::HasDuplicates() const {
    std::set<int> states;
    return !std::ranges::all_of(
        AllowedStates, [&](const StateChecker& state) { return states.insert(state.AllowedState).second; });
}

std::shared_ptr<const PopupOptions> PopupOptionsLibrary::GetPopupSettings(std::type_index view) {
    auto& options = _options[view];
    if (!options) options = std::make_shared<PopupOptions>();
    return options;
}

}  // namespace vantrel
