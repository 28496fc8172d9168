#pragma once

#include "engine/text/label.h"
#include "engine/ui/layout_group.h"
#include "framework/ui/localized_text.h"
#include "game/goods/mailbox/mailbox_records.h"
#include "game/goods/rewards/base_reward_popup.h"

namespace vantrel {

class MailboxMessagePopup : public BasePopupView {
public:
    Ref<Label> _titleText, _messageText;  ///< as they were written; they come from outside
    Ref<PackageViewV2> _packageView;
    Ref<SceneObject> _extraContainer;
    Ref<ExtendedButton> _claimButton;
    Ref<ExtendedText> _claimText;
    Ref<SceneObject> _panel;  ///< as high as the letter needs
    Ref<SceneObject> _cross;
    Ref<LayoutGroup> _letter;

    BOOST_DESCRIBE_CLASS(MailboxMessagePopup, (BasePopupView),
                         (_titleText, _messageText, _packageView, _extraContainer, _claimButton, _claimText,
                          _panel, _cross, _letter),
                         (), ())
};

class MailboxMessagePopupController : public BaseRewardPopupController<MailboxMessagePopup> {
public:
    explicit MailboxMessagePopupController(InboxMessageData message) : _inboxMessage(std::move(message)) {
        DefaultAssetName = "MailboxMessagePopup";
    }

protected:
    Items Reward() const override;
    std::function<void()> Payment() override;
    void OnViewLoaded() override;

private:
    const InboxMessageData _inboxMessage;
};

}  // namespace vantrel
