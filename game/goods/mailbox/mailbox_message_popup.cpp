#include "game/goods/mailbox/mailbox_message_popup.h"

#include <algorithm>

#include "engine/scene/scene.h"
#include "engine/views/view_files.h"
#include "framework/core/enum_names.h"
#include "game/goods/mailbox/mailbox_feature.h"

namespace vantrel {

Items MailboxMessagePopupController::Reward() const { return MailboxFeature::ItemsOf(_inboxMessage); }

std::function<void()> MailboxMessagePopupController::Payment() {
    return [mailbox = GetFeature<MailboxFeature>(), message = _inboxMessage] { mailbox->Claim(message); };
}

void MailboxMessagePopupController::OnViewLoaded() {
    MailboxMessagePopup& view = *View();
    if (!_inboxMessage.title.empty()) view._titleText->SetText(_inboxMessage.title);
    Label& text = *view._messageText;
    text.SetText(_inboxMessage.description);
    text.Object().SetActive(!_inboxMessage.description.empty());
    const Vec2 room = text.Object().Rect()->Size();
    text.Object().Rect()->SetSize({room.x, std::min(text.SizeWithin(room.x).y, room.y)});
    const std::string extra = GetFeature<MailboxFeature>()->ExtraViewOf(_inboxMessage);
    if (!extra.empty()) view.Engine().views->Create(view.GetScene(), extra, view._extraContainer.Get());
    view._extraContainer->SetActive(!extra.empty());
    const bool hasItems = std::ranges::any_of(
        ItemKinds(), [reward = Reward()](const ItemKind& kind) { return kind.AmountIn(reward) > 0; });
    view._packageView->Object().SetActive(hasItems);
    if (!hasItems) view._claimText->Translate("All right");
    // Whoever closes it finds it again at the next start. What was paid for is to be taken now.
    view._cross->SetActive(_inboxMessage.type != EnumName(MailboxMessageType::purchaseFulfillment));
    GetFeature<MailboxFeature>()->TellOfReading(_inboxMessage);
    RectTransform& frame = *view._panel->Rect();
    frame.SetSize(frame.Size() + Vec2{0, view._letter->PreferredSize().y});
    BaseRewardPopupController::OnViewLoaded();
}

}  // namespace vantrel
