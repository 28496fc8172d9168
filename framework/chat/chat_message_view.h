#pragma once

#include <vector>

#include "engine/ui/image.h"
#include "framework/chat/base_chat_message_view.h"

namespace vantrel {

/// A message in a bubble that is as large as its text: one's own at the right, all others at the left. The
/// writer's name has a colour of its own.
class ChatMessageView : public BaseChatMessageView {
public:
    void SetMassage(const std::string& userName, const std::string& message, bool isUserOwnMessage,
                    const std::string& messageTime) override;

private:
    Ref<Label> _nameText, _timeText;
    Ref<Image> _bubble;
    const Sprite *_otherLook = nullptr, *_ownLook = nullptr;
    std::vector<Color> _nameColors;
    float _widestText = 700;

    BOOST_DESCRIBE_CLASS(ChatMessageView, (BaseChatMessageView), (), (),
                         (_nameText, _timeText, _bubble, _otherLook, _ownLook, _nameColors, _widestText))
};

}  // namespace vantrel
