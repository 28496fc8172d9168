#pragma once

#include <memory>
#include <vector>

#include "engine/base/event.h"
#include "framework/core/result.h"
#include "framework/popups/popup_state.h"

namespace vantrel {

class PopupControllerCore;

/// A popup that somebody wants to see, and who is to be told of it.
class ShowRequest {
public:
    ShowRequest(PopupDisplayMode displayMode, int primaryPriority, int secondaryPriority,
                std::shared_ptr<PopupControllerCore> controller, Done onCompleteShow, int click = 0)
        : DisplayMode(displayMode),
          PrimaryPriority(primaryPriority),
          SecondaryPriority(secondaryPriority),
          Controller(std::move(controller)),
          Click(click),
          _onCompleteShow(std::move(onCompleteShow)) {}

    const PopupDisplayMode DisplayMode;
    const int PrimaryPriority;    ///< from its options, or higher than all others for those on top
    const int SecondaryPriority;  ///< falls with every request, so that the earlier one wins
    const std::shared_ptr<PopupControllerCore> Controller;
    const int Click;  ///< with which the player has asked for it, or 0

    Subscription StateChanges;  ///< the service's, until the popup is closed
    bool IsFollowing = false;   ///< asked for by what a closed popup leads to: it needs no turn of its own

    bool HasShown() const { return _hasShown; }
    bool HasClosed() const { return _hasClosed; }
    bool IsOnTop() const { return DisplayMode != PopupDisplayMode::Regular; }

    void AddOnCompleteClose(Done callback) { _onCompleteClose.push_back(std::move(callback)); }
    void ForgetCallbacks();
    void OnShowComplete(const Result& result);
    /// Ends the request. A popup that was never shown fails whoever waits for it, unless that is legal.
    void OnCloseComplete(bool closeBeforeShowLegal);

private:
    Done _onCompleteShow;
    std::vector<Done> _onCompleteClose;
    bool _hasShown = false, _hasClosed = false;
};

using ShowRequestPtr = std::shared_ptr<ShowRequest>;

/// Requests, the last one on top. Walks go over a copy, so that callbacks may remove what they like.
class ShowRequestStack {
public:
    bool Empty() const { return _stack.empty(); }
    ShowRequestPtr Peek() const { return _stack.empty() ? nullptr : _stack.back(); }
    std::vector<ShowRequestPtr> FromTop() const { return {_stack.rbegin(), _stack.rend()}; }
    ShowRequestPtr Get(int controllerId) const;

    void Push(ShowRequestPtr request) { _stack.push_back(std::move(request)); }
    void Remove(int controllerId);
    void RemoveClosed();
    /// Brings the request that is to be taken next to the top: loading before waiting, on top before regular,
    /// then by priority.
    void Sort();

private:
    std::vector<ShowRequestPtr> _stack;
};

/// The waiting popup that may come up now. None while the one on top is on its way, or on its way out.
ShowRequestPtr TryFetchDetentionCandidate(const ShowRequestStack& active, ShowRequestStack& detention);
/// Asks the popup on top to hide or to show itself for the candidate. True once it is ready.
bool TryPrepareActivePeekForCandidate(const ShowRequestStack& active, const ShowRequest& candidate);

}  // namespace vantrel
