#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/scroll_area.h"
#include "framework/chat/base_chat_message_data.h"
#include "framework/chat/base_chat_message_view.h"

namespace vantrel {

/// The chat that covers a phone's screen while its player writes. It keeps a view for every message, so that
/// one writer can be singled out at once.
class MobileChatView : public BaseView {
public:
    /// A message, which is itself the key to its view: two people may say the same.
    using Message = std::shared_ptr<const BaseChatMessageData>;

    void Init(std::function<void(const std::string&)> onMobileSendBtnClicked, const EmojiAsset& spriteAsset);

    /// Opens the chat, and goes on with a text that was begun elsewhere.
    void Show(const std::string& input);
    void Hide();
    /// Raised with what was written here and not sent.
    Event<const std::string&> OnHidden;
    void EnableChat(bool enable);
    bool IsShown() const { return _isKeyboardActive; }

    /// Adds a message, below all others or as the first one on top: for what was said earlier. `time` as
    /// players read it.
    void CreateNewMessage(const Message& data, const std::string& time, bool isFirst);
    void AddMessage(BaseChatMessageView& view, const Message& data, const std::string& time, bool isFirst);
    /// The place of a message, none for one that is not here.
    RectTransform* TryGetMessageRect(const Message& data) const;
    void RemoveMessagesFromUser(int32_t userId);
    void ChangeMessagesTheme(const std::string& theme);
    /// Hides what all others say, now and later.
    void FilterUser(int32_t userId);
    void UnFilterUser();

    ScrollArea& Scroll() const { return *_scrollRect; }
    SceneObject& ContentRect() const { return *_contentRect; }
    BaseChatMessageView& FullScreenMessageTemplate() const { return *_fullScreenMessageTemplate; }

    void OnCreate() override;
    void OnUpdate() override;

private:
    struct ShownMessage {
        Message data;
        Ref<BaseChatMessageView> view;
    };

    void Send(const std::string& text);

    Ref<SceneObject> _contentParentTransform;
    Ref<ScrollArea> _scrollRect;
    Ref<SceneObject> _contentRect;
    Ref<BaseChatMessageView> _fullScreenMessageTemplate;
    Ref<Image> _fullScreenBgImage;
    Ref<InputField> _inputField;
    Ref<Label> _inputText;
    Ref<Button> _closeButton;
    Ref<SceneObject> _filterActiveGroup;
    Ref<Label> _filteredUserNameText;

    EmojiAsset _spriteAsset;
    std::function<void(const std::string&)> _onMobileSendBtnClicked;
    std::vector<ShownMessage> _massages;
    std::optional<int32_t> _filteredUser;
    bool _isKeyboardActive = false;
    int _framesUntilFocus = 0;
    Subscriptions _listening;

    BOOST_DESCRIBE_CLASS(MobileChatView, (BaseView), (), (),
                         (_contentParentTransform, _scrollRect, _contentRect, _fullScreenMessageTemplate,
                          _fullScreenBgImage, _inputField, _inputText, _closeButton, _filterActiveGroup,
                          _filteredUserNameText))
};

}  // namespace vantrel
