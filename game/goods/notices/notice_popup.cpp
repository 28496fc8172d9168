#include "game/goods/notices/notice_popup.h"

#include "framework/controllers/controller_factory.h"
#include "framework/popups/popup_service.h"
#include "game/goods/inventory/inventory_service.h"

namespace vantrel {

void ShowNotice(const ServiceResolver& services, Notice notice) {
    auto options = std::make_shared<PopupOptions>();
    options->AllowOnState(notice.state);
    const PopupDisplayMode mode = notice.mode;
    services.Resolve<PopupService>()->Show(
        services.Resolve<ControllerFactory>()->Create<NoticePopupController>(std::move(notice)), mode, {},
        options);
}

NoticePopupController::NoticePopupController(Notice notice) : _notice(std::move(notice)) {
    DefaultAssetName = _notice.view;
    Closed = _notice.onClosed;
}

void NoticePopupController::OnViewLoaded() {
    NoticePopupView& view = *View();
    if (view._rewards) view._rewards->Show(_notice.reward);
    if (view._chips) {
        // What is paid already has yet to be seen flying there.
        const Items unseen = _notice.pay ? Items() : _notice.reward;
        const auto* inventory = GetService<InventoryService>();
        view._chips->Show(inventory->GetAmount(ItemType::Coins) - TotalOf(unseen._coins),
                          inventory->GetAmount(ItemType::Clovers) - TotalOf(unseen._clovers));
    }
    Listen(view._button, [this] { Accept(); });
}

void NoticePopupController::Accept() {
    if (std::exchange(_isAccepted, true)) return;
    if (_notice.pay) _notice.pay();
    Closed = [closed = _notice.onClosed, accepted = _notice.onAccepted] {
        if (closed) closed();
        if (accepted) accepted();
    };
    const auto close = WhileAlive([this] { View()->Close(); });
    if (!View()->_chips) return close();
    SceneObject& cards = View()->_rewards->Object();
    View()->_chips->Collect(_notice.reward, cards, cards, close);
}

}  // namespace vantrel
