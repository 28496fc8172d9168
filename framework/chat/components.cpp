/*
 * Appends the chat's five component classes to the caller's list, behind what it already holds; a
 * second call would add them again.
 */
#include "framework/chat/components.h"

#include "framework/chat/chat_message_view.h"
#include "framework/chat/chat_rehearsal.h"

namespace vantrel {

void AddChatComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(),
                   {&ClassOf<BaseChatView>(), &ClassOf<ChatInfiniteScrollView>(), &ClassOf<ChatMessageView>(),
                    &ClassOf<ChatRehearsal>(), &ClassOf<MobileChatView>()});
}

}  // namespace vantrel
