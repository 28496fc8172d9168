#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/render/drawable.h"

namespace vantrel {

enum class PopupCloseReaction { None = 0, ForceCloseWhenMyState = 1 };
BOOST_DESCRIBE_ENUM(PopupCloseReaction, None, ForceCloseWhenMyState)
enum class HideViewBeforeLoadCompletedMode { Disabled = 0, Enabled = 1 };

/// An application state in which a popup may appear, while its checker says so.
struct StateChecker {
    template <class TState>
    StateChecker(TState state, std::function<bool()> checker = {})
        : AllowedState(static_cast<int>(state)), checker(std::move(checker)) {}

    int AllowedState;
    std::function<bool()> checker;
};

/// Where and how a popup may appear.
struct PopupOptions {
    std::vector<StateChecker> AllowedStates;               ///< none when it may appear everywhere
    std::optional<SortingLayer> OverrideSortingLayerName;  ///< none for that of all popups
    std::string PopupMusic;                                ///< unless the view brings its own
    bool AllowedClosingByHotkey = true;
    bool IsBlockerTransparent = false;
    bool CloseOnBlockerClick = true;
    bool CreateBlocker = true;
    int16_t Priority = 0;  ///< among those that wait, the larger one comes first
    /// Whether a waiting popup ends with those that are shown, or is kept for later.
    PopupCloseReaction CloseReaction = PopupCloseReaction::ForceCloseWhenMyState;
    HideViewBeforeLoadCompletedMode HideViewMode = HideViewBeforeLoadCompletedMode::Disabled;

    bool IsAllowedOnState(int stateId) const;
    /// The allowed states as the log names them.
    std::string DescribeAllowedStates() const;
    /// All of it, for the log.
    std::string ToString() const;
    /// Whether a state was allowed twice, as it happens by mistake. The first one that lets the popup in
    /// decides.
    bool HasDuplicates() const;
};

/// The options of popups that are shown without any, by the class of their view.
class PopupOptionsLibrary {
public:
    template <class TView>
    void SetPopupSettings(PopupOptions options) {
        _options[typeid(TView)] = std::make_shared<PopupOptions>(std::move(options));
    }
    std::shared_ptr<const PopupOptions> GetPopupSettings(std::type_index view);

private:
    std::map<std::type_index, std::shared_ptr<const PopupOptions>> _options;
};

}  // namespace vantrel
