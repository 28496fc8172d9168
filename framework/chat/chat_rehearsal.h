#pragma once

#include <vector>

#include "framework/chat/base_chat_view.h"
#include "framework/chat/chat_infinite_scroll_view.h"

namespace vantrel {

struct RehearsedMessage : BaseChatMessageData {
    std::string Time;
};
BOOST_DESCRIBE_STRUCT(RehearsedMessage, (BaseChatMessageData), (Time))

/// Lets whoever looks at a chat by itself try it, without a server and without a room: a conversation is
/// there, what is typed joins it, and a tap on a full-screen message shows its writer alone, or all again.
/// Only the samples of view files name it.
class ChatRehearsal : public Component {
public:
    void OnStart() override;

private:
    void Say(const std::string& text);
    void ShowFullScreen(const RehearsedMessage& message);
    void Fill(BaseChatMessageView& view, int item) const;

    std::vector<RehearsedMessage> _messages;
    bool _isFullScreen = false;
    int _filteredUser = 0;  ///< 0 for none

    Ref<BaseChatView> _chat;
    Ref<ChatInfiniteScrollView> _list;
    Subscriptions _taps;

    BOOST_DESCRIBE_CLASS(ChatRehearsal, (Component), (), (), (_messages, _isFullScreen, _filteredUser))
};

}  // namespace vantrel
