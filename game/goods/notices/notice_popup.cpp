#include "game/goods/notices/notice_popup.h"

#include "framework/overlays/tooltip_service.h"
#include "framework/popups/popup_service.h"
#include "framework/ui/localized_text.h"
#include "game/goods/rewards/currency_animation_effect_view.h"

namespace vantrel {

void ShowNotice(const ServiceResolver& services, Notice notice) {
    const PopupDisplayMode mode = notice.mode;
    const bool isGift = notice.pay && notice.reward.Any();
    const bool closesEasily = notice.isDismissible && !isGift;
    PopupOptions options{.AllowedStates = {notice.state},
                         .AllowedClosingByHotkey = closesEasily,
                         .CloseOnBlockerClick = closesEasily};
    services.Resolve<PopupService>()->ShowNew<NoticePopupController>(mode, std::move(options),
                                                                     std::move(notice));
}

NoticePopupController::NoticePopupController(Notice notice) : _notice(std::move(notice)) {
    Use(_notice.view);
    if (!_notice.pay) Seen = _notice.onSeen;
    Closed = [this] { End(); };
}

void NoticePopupController::End() const {
    if (ShownTimes() > 0 && _notice.pay && _notice.onSeen) _notice.onSeen();
    if (_notice.onClosed) _notice.onClosed();
    if (_isAccepted && _notice.onAccepted) _notice.onAccepted();
}

void NoticePopupController::OnViewLoaded() {
    NoticePopupView& view = *View();
    if (view._rewards) view._rewards->Show(_notice.reward);
    if (view._frame && !_notice.reward.Any()) {
        RectTransform& frame = *view._frame->Rect();
        frame.SetSize(frame.Size() - Vec2{0, view._rewards->Object().Rect()->Size().y});
    }
    Listen(view._button, [this] { Accept(); });
}

void NoticePopupController::Accept() {
    if (_isAccepted) return;
    if (!_notice.answer.empty()) {
        Answer();
        if (!_notice.reward.Any()) return _notice.pay();
    }
    _isAccepted = true;
    const auto close = WhileAlive([this] { View()->Close(); });
    if (View()->_rewards) {
        // Power-ups fly to a button that may lie just there. An answer hangs on this one.
        if (_notice.reward.Any() && _notice.answer.empty()) View()->_button->Object().SetActive(false);
        return CollectReward(_notice.reward, *View()->_rewards, _notice.pay, close);
    }
    if (_notice.pay) _notice.pay();
    close();
}

/// Below the button, since rewards fly above it, and gone before they have landed.
void NoticePopupController::Answer() {
    constexpr float readingTime = 1;
    GetService<TooltipService>()->ShowTooltip({.Message = Localized(_notice.answer),
                                               .ItemToAttach = View()->_button->Object(),
                                               .Anchor = TooltipAnchor::Bottom,
                                               .CloseFlag = TooltipCloseFlag::ClickOrDelay,
                                               .CloseDelay = readingTime});
}

}  // namespace vantrel
