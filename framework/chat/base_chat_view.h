#pragma once

#include <functional>
#include <string>

#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "framework/chat/base_chat_message_view.h"
#include "framework/chat/mobile_chat_view.h"

namespace vantrel {

/// A chat as a part of a screen: its messages, a field to write in and a button that sends.
///
/// Beside a keyboard a phone has no room for all that, so there a tap into the field opens the full-screen
/// chat. Only browsers write in the field itself.
class BaseChatView : public BaseView {
public:
    void Initialize(const EmojiAsset& spriteAsset, std::function<void(const std::string&)> onSendMessage);

    void OnSendBtnClicked();
    void OnMobileSendBtnClicked(const std::string& input);

    const std::string& EmojiAssetName() const { return _emojiAssetName; }
    const std::string& MessageAssetName() const { return _messageAssetName; }
    MobileChatView* FullScreenChat() const { return _fullScreenChatView.Get(); }
    SceneObject& MassageContent() const { return *_massagesContent; }
    BaseChatMessageView& Template() const { return *_baseChatMessageTemplate; }

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    Ref<Label> _inputText;
    Ref<Button> _sendBtn;
    Ref<InputField> _inputField;
    std::string _emojiAssetName, _messageAssetName = "MessageView";
    Ref<SceneObject> _massagesContent;
    Ref<BaseChatMessageView> _baseChatMessageTemplate;
    Ref<MobileChatView> _fullScreenChatView;

    std::function<void(const std::string&)> _onSendMessage;
    Subscription _sendClicks, _drafts;
    bool _wasEditing = false;

    BOOST_DESCRIBE_CLASS(BaseChatView, (BaseView), (), (),
                         (_inputText, _sendBtn, _inputField, _emojiAssetName, _messageAssetName,
                          _massagesContent, _baseChatMessageTemplate, _fullScreenChatView))
};

}  // namespace vantrel
