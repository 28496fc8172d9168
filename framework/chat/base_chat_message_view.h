#pragma once

#include <string>

#include "engine/text/label.h"
#include "framework/chat/emoji_asset.h"
#include "framework/ui/base_view.h"

namespace vantrel {

/// One message of a chat. How it looks, and what a theme is, is up to the view that derives from it.
class BaseChatMessageView : public BaseView {
public:
    /// The colour by which one knows its writer again.
    Color MessageColor;

    const std::string& Text() const { return _messageText->Text(); }
    /// Fills the message. `messageTime` stands there as players read it.
    virtual void SetMassage(const std::string& /*userName*/, const std::string& /*message*/,
                            bool /*isUserOwnMessage*/, const std::string& /*messageTime*/) {}
    virtual void UpdateTheme(const std::string& /*newTheme*/) {}
    void Init(const EmojiAsset& emojiAsset) { _messageText->SetSprites(emojiAsset); }

protected:
    Ref<Label> _messageText;

private:
    BOOST_DESCRIBE_CLASS(BaseChatMessageView, (BaseView), (MessageColor), (_messageText), ())
};

}  // namespace vantrel
