#include "framework/chat/chat_message_view.h"

#include <algorithm>

#include "engine/scene/scene_object.h"

namespace vantrel {

void ChatMessageView::SetMassage(const std::string& userName, const std::string& message,
                                 bool isUserOwnMessage, const std::string& messageTime) {
    if (!_nameColors.empty()) {
        size_t number = 0;
        for (const char letter : userName) number = number * 31 + static_cast<uint8_t>(letter);
        MessageColor = _nameColors[number % _nameColors.size()];
    }
    _nameText->SetText(userName);
    _nameText->SetColor(MessageColor);
    _timeText->SetText(messageTime);
    _messageText->SetText(message);

    constexpr float Gap = 30;
    const Vec2 text = _messageText->SizeWithin(_widestText);
    const float heading = _nameText->PreferredSize().x + Gap + _timeText->PreferredSize().x;
    const Vec2 border = -_messageText->Object().Rect()->SizeDelta();  // the text fills the rest of the bubble
    const Vec2 corner{isUserOwnMessage ? 1.0f : 0.0f, 1};
    _bubble->SetSprite(isUserOwnMessage ? _ownLook : _otherLook);
    RectTransform& bubble = *_bubble->Object().Rect();
    bubble.SetAnchors(corner, corner);
    bubble.SetPivot(corner);
    bubble.SetAnchoredPosition({});
    bubble.SetSizeDelta(Vec2{std::max(text.x, heading), text.y} + border);
    RectTransform& row = *Object().Rect();
    row.SetSizeDelta({row.SizeDelta().x, bubble.Size().y});
}

}  // namespace vantrel
