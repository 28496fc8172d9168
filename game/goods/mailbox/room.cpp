#include "game/goods/wing.h"

#include "framework/client/parts.h"
#include "game/goods/mailbox/mailbox_feature.h"
#include "game/goods/mailbox/mailbox_message_popup.h"

namespace vantrel {

void OpenMailbox(Parts& parts) {
    parts.AddFeature<MailboxFeature>(40);
    parts.AddComponents<MailboxMessagePopup>();
}

}  // namespace vantrel
