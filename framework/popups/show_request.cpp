#include "framework/popups/show_request.h"

#include <algorithm>
#include <tuple>

#include "framework/popups/popup_controller.h"

namespace vantrel {

void ShowRequest::ForgetCallbacks() {
    _onCompleteShow = {};
    _onCompleteClose.clear();
}

void ShowRequest::OnShowComplete(const Result& result) {
    if (std::exchange(_hasShown, true)) return;
    Report(std::exchange(_onCompleteShow, {}), result);
}

void ShowRequest::OnCloseComplete(bool closeBeforeShowLegal) {
    if (_hasClosed) return;
    if (!_hasShown && !closeBeforeShowLegal) OnShowComplete(Result::Failure("forced to close before show"));
    _hasClosed = true;
    _onCompleteShow = {};
    for (const Done& callback : std::exchange(_onCompleteClose, {})) Report(callback, Result());
}

ShowRequestPtr ShowRequestStack::Get(int controllerId) const {
    const auto found = std::ranges::find_if(
        _stack, [&](const ShowRequestPtr& request) { return request->Controller->Id() == controllerId; });
    return found == _stack.end() ? nullptr : *found;
}

void ShowRequestStack::Remove(int controllerId) {
    std::erase_if(_stack,
                  [&](const ShowRequestPtr& request) { return request->Controller->Id() == controllerId; });
}

void ShowRequestStack::RemoveClosed() {
    std::erase_if(_stack, [](const ShowRequestPtr& request) { return request->HasClosed(); });
}

void ShowRequestStack::Sort() {
    const auto rank = [](const ShowRequestPtr& request) {
        return std::tuple(IsLoading(request->Controller->State()), request->IsOnTop(),
                          request->PrimaryPriority, request->SecondaryPriority);
    };
    std::ranges::sort(_stack, [&](const auto& a, const auto& b) { return rank(a) < rank(b); });
}

ShowRequestPtr TryFetchDetentionCandidate(const ShowRequestStack& active, ShowRequestStack& detention) {
    if (const ShowRequestPtr top = active.Peek()) {
        const PopupState state = top->Controller->State();
        if (top->Controller->Intention() == PopupIntention::Close) return nullptr;
        if (state != PopupState::Shown && state != PopupState::Hidden) return nullptr;
    }
    detention.Sort();
    for (const ShowRequestPtr& request : detention.FromTop()) {
        if (request->Controller->Intention() == PopupIntention::Close) continue;
        return active.Empty() || request->IsOnTop() ? request : nullptr;
    }
    return nullptr;
}

bool TryPrepareActivePeekForCandidate(const ShowRequestStack& active, const ShowRequest& candidate) {
    const ShowRequestPtr top = active.Peek();
    if (!top || top->HasClosed()) return true;
    PopupControllerCore& below = *top->Controller;
    if (candidate.DisplayMode == PopupDisplayMode::OnTopShowPrevious) {
        if (below.Intention() != PopupIntention::Show) below.TryShow();
        return below.State() == PopupState::Shown;
    }
    if (candidate.DisplayMode == PopupDisplayMode::OnTopHidePrevious) {
        if (below.Intention() != PopupIntention::Hide) below.TryHide();
        return below.State() == PopupState::Hidden;
    }
    return false;
}

}  // namespace vantrel
