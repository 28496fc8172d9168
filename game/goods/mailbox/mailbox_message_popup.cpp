#include "game/goods/mailbox/mailbox_message_popup.h"

#include "engine/scene/scene.h"
#include "engine/views/view_files.h"
#include "game/goods/mailbox/mailbox_feature.h"

namespace vantrel {

Items MailboxMessagePopupController::Reward() const { return MailboxFeature::ItemsOf(_inboxMessage); }

std::function<void()> MailboxMessagePopupController::Payment() {
    return [mailbox = GetFeature<MailboxFeature>(), message = _inboxMessage] { mailbox->Claim(message); };
}

void MailboxMessagePopupController::OnViewLoaded() {
    if (!_inboxMessage.title.empty()) View()->_titleText->SetText(_inboxMessage.title);
    View()->_messageText->SetText(_inboxMessage.description);
    const std::string extra = GetFeature<MailboxFeature>()->ExtraViewOf(_inboxMessage);
    if (!extra.empty())
        View()->Engine().views->Create(View()->GetScene(), extra, View()->_extraContainer.Get());
    BaseRewardPopupController::OnViewLoaded();
}

}  // namespace vantrel
