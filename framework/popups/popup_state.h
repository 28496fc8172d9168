#pragma once

#include "engine/records/type_of.h"

namespace vantrel {

/// A popup's life, in this order; a hidden one may be shown again.
enum class PopupState {
    None = 1,
    Queued = 2,
    StartedLoadingAssets = 4,
    FinishedLoadingAssets = 8,
    ShowTransition = 16,
    Shown = 32,
    HideTransition = 64,
    Hidden = 128,
    Closed = 256
};
BOOST_DESCRIBE_ENUM(PopupState, None, Queued, StartedLoadingAssets, FinishedLoadingAssets, ShowTransition,
                    Shown, HideTransition, Hidden, Closed)

// Questions about several states at once.
inline bool IsSetAnyOf(PopupState state, int states) { return (static_cast<int>(state) & states) != 0; }
inline bool IsLoading(PopupState state) { return IsSetAnyOf(state, 4 | 8); }
inline bool IsWorking(PopupState state) { return IsSetAnyOf(state, 16 | 32 | 64 | 128); }
inline bool IsReadyToClose(PopupState state) { return IsSetAnyOf(state, 1 | 2 | 128); }

/// The next thing that is to become of a popup. Once it is to close, nothing changes that.
enum class PopupIntention { None = 0, Show = 1, Hide = 2, Close = 3 };

enum class PopupDisplayMode {
    Regular = 1,            ///< once every other popup has closed
    OnTopHidePrevious = 2,  ///< at once; the one below goes and comes back afterwards
    OnTopShowPrevious = 4   ///< at once, over the one below
};

enum class PopupCloseCommand { CloseIfActive = 0, CloseIfActiveOrDetention = 1, Close = 2 };

}  // namespace vantrel
