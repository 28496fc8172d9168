#pragma once

#include "engine/text/label.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "game/goods/mailbox/mailbox_records.h"
#include "game/goods/rewards/reward_cards_view.h"

namespace vantrel {

class MailboxMessagePopup : public BasePopupView {
public:
    Ref<Label> _titleText, _messageText;  ///< as they were written; they come from outside
    Ref<RewardCardsView> _packageView;
    Ref<SceneObject> _extraContainer;
    Ref<ExtendedButton> _claimButton;

    BOOST_DESCRIBE_CLASS(MailboxMessagePopup, (BasePopupView),
                         (_titleText, _messageText, _packageView, _extraContainer, _claimButton), (), ())
};

class MailboxMessagePopupController : public BasePopupController<MailboxMessagePopup> {
public:
    explicit MailboxMessagePopupController(InboxMessageData message) : _inboxMessage(std::move(message)) {
        DefaultAssetName = "MailboxMessagePopup";
        MayComeAgain = true;
    }

protected:
    void OnViewLoaded() override;

private:
    const InboxMessageData _inboxMessage;
};

}  // namespace vantrel
