#include "framework/chat/chat_rehearsal.h"

#include "engine/bundles/asset_source.h"
#include "engine/records/json.h"
#include "engine/scene/scene.h"

namespace vantrel {

void ChatRehearsal::OnStart() {
    _chat = Object().Get<BaseChatView>();
    _list = Object().GetBelow<ChatInfiniteScrollView>();
    const auto emoji = std::make_shared<SpriteSet>();
    if (const std::string* text = Engine().assets->FindData("emoji", _chat->EmojiAssetName()))
        FromJson(*text, *emoji);
    _chat->Initialize(emoji, [this](const std::string& text) { Say(text); });

    constexpr int Views = 12;
    std::vector<Ref<BaseChatMessageView>> views;
    for (int i = 0; i < Views; ++i) {
        SceneObject& copy = _chat->Template().Object().Copy(&_chat->MassageContent());
        views.push_back(*copy.Get<BaseChatMessageView>());
        views.back()->Init(emoji);
    }
    _chat->Template().Init(emoji);  // it measures
    _list->SetViews(std::move(views));
    _list->OnHeight = [this](int item) {
        Fill(_chat->Template(), item);
        return static_cast<int>(_chat->Template().Object().Rect()->Size().y);
    };
    _list->OnFill = [this](int item, int view) { Fill(*_list->Views()[static_cast<size_t>(view)], item); };
    _list->InitData(static_cast<int>(_messages.size()));

    for (const RehearsedMessage& message : _messages) ShowFullScreen(message);
    if (_isFullScreen) _chat->FullScreenChat()->Show("");
    if (_filteredUser != 0) _chat->FullScreenChat()->FilterUser(_filteredUser);
}

void ChatRehearsal::Say(const std::string& text) {
    if (text.find_first_not_of(' ') == std::string::npos) return;
    RehearsedMessage message;
    message.UserName = "You";
    message.Message = text;
    message.IsUserOwnMessage = true;
    message.Time = "now";
    _messages.push_back(message);
    _list->ApplyDataTo(static_cast<int>(_messages.size()));
    ShowFullScreen(message);
}

void ChatRehearsal::ShowFullScreen(const RehearsedMessage& message) {
    MobileChatView& chat = *_chat->FullScreenChat();
    chat.CreateNewMessage(std::make_shared<const RehearsedMessage>(message), message.Time, false);
    auto* button = chat.ContentRect().Children().back()->GetBelow<Button>();
    if (!button) return;
    _taps.push_back(button->AddListener([&chat, this, user = message.UserId] {
        _filteredUser == 0 ? chat.FilterUser(user) : chat.UnFilterUser();
        _filteredUser = _filteredUser == 0 ? user : 0;
    }));
}

void ChatRehearsal::Fill(BaseChatMessageView& view, int item) const {
    const RehearsedMessage& message = _messages[static_cast<size_t>(item)];
    view.SetMassage(message.UserName, message.Message, message.IsUserOwnMessage, message.Time);
}

}  // namespace vantrel
