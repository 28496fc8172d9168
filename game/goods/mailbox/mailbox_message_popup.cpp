#include "game/goods/mailbox/mailbox_message_popup.h"

#include "engine/scene/scene.h"
#include "engine/views/view_files.h"
#include "game/goods/mailbox/mailbox_feature.h"

namespace vantrel {

void MailboxMessagePopupController::OnViewLoaded() {
    if (!_inboxMessage.title.empty()) View()->_titleText->SetText(_inboxMessage.title);
    View()->_messageText->SetText(_inboxMessage.description);
    View()->_packageView->Show(MailboxFeature::ItemsOf(_inboxMessage));
    const std::string extra = GetFeature<MailboxFeature>()->ExtraViewOf(_inboxMessage);
    if (!extra.empty())
        View()->Engine().views->Create(View()->GetScene(), extra, View()->_extraContainer.Get());
    Listen(View()->_claimButton, [this] {
        GetFeature<MailboxFeature>()->Claim(_inboxMessage);
        View()->Close();
    });
}

}  // namespace vantrel
