#pragma once

#include <string>

#include "framework/chat/base_chat_view.h"
#include "framework/controllers/base_view_controller.h"

namespace vantrel {

/// Brings a chat's emoji and its view together. The room that derives from it knows who talks there, and
/// carries the messages.
class BaseChatController : public BaseViewController<BaseChatView> {
protected:
    void OnViewLoaded() override;
    void OnChildrenDisposed() override { _keyCheck.End(); }

    /// Called when everything stands; without a set of emoji when there is none.
    virtual void InitRoomChat(const EmojiAsset& emojiAsset) = 0;
    virtual void OnSendBtnClicked(const std::string& message) = 0;

private:
    void LoadEmoji(Done done);
    void StartChat();
    void CheckKeys() const;

    EmojiAsset _emojiAsset;
    Subscription _keyCheck;
};

/// A message's controller, for rooms whose messages do more than show themselves.
class BaseChatMessageController : public BaseViewController<BaseChatMessageView> {
public:
    void Init(const EmojiAsset& emojiAsset) { View()->Init(emojiAsset); }

protected:
    void OnViewLoaded() override {}
};

}  // namespace vantrel
