/*
 * Runs the full-screen chat. Init takes the send callback and the sprites, Show opens the chat
 * with a text, and Hide returns the unsent rest through OnHidden. CreateNewMessage copies the
 * template and AddMessage files the copy in `_massages`, which lookup, removal, theming and
 * filtering all search. That list is in order of arrival, not of place on the screen, and a view
 * in it may be gone, so it is tested before use.
 */
#include "framework/chat/mobile_chat_view.h"

#include <algorithm>

#include "engine/scene/scene_object.h"

namespace vantrel {

void MobileChatView::OnCreate() {
    _listening.push_back(_inputField->OnSubmit.Add([this](const std::string& text) { Send(text); }));
    _listening.push_back(_closeButton->AddListener([this] { Hide(); }));
}

void MobileChatView::Init(std::function<void(const std::string&)> onMobileSendBtnClicked,
                          const EmojiAsset& spriteAsset) {
    _onMobileSendBtnClicked = std::move(onMobileSendBtnClicked);
    _spriteAsset = spriteAsset;
    _inputText->SetSprites(spriteAsset);
    // The order matters when both references name one object, as in the tests' layout: the later
    // call wins and the content starts hidden.
    _scrollRect->Object().SetActive(true);
    _contentParentTransform->SetActive(false);
    _fullScreenBgImage->Object().SetActive(false);
}

void MobileChatView::Show(const std::string& input) {
    if (IsShown()) return;
    EnableChat(true);
    _inputField->SetText(input);
    _framesUntilFocus = 5;  // the keyboard only comes once the chat stands
}

void MobileChatView::Hide() {
    if (!IsShown()) return;
    EnableChat(false);
    // Raised last, so a listener finds IsShown() false and could call Show again.
    OnHidden.Raise(_inputField->Text());
}

void MobileChatView::EnableChat(bool enable) {
    _isKeyboardActive = enable;
    _contentParentTransform->SetActive(enable);
    _fullScreenBgImage->Object().SetActive(enable);
    Object().SetActive(enable);
}

void MobileChatView::OnUpdate() {
    // Zero means that no focus is due. The 5 from Show runs out in the fifth update, the 1 from
    // Send in the next one.
    if (_framesUntilFocus > 0 && --_framesUntilFocus == 0) _inputField->Focus();
}

void MobileChatView::Send(const std::string& text) {
    if (_onMobileSendBtnClicked) _onMobileSendBtnClicked(text);
    _inputField->SetText("");
    _framesUntilFocus = 1;  // people seldom say one thing only
}

void MobileChatView::CreateNewMessage(const Message& data, const std::string& time, bool isFirst) {
    SceneObject& copy = _fullScreenMessageTemplate->Object().Copy(_contentRect.Get());
    auto& view = *copy.Get<BaseChatMessageView>();
    // Copies get the sprites known at this moment, which are none before Init.
    view.Init(_spriteAsset);
    AddMessage(view, data, time, isFirst);
}

void MobileChatView::AddMessage(BaseChatMessageView& view, const Message& data, const std::string& time,
                                bool isFirst) {
    if (isFirst) view.Object().SetSiblingIndex(0);
    view.SetMassage(data->UserName, data->Message, data->IsUserOwnMessage, time);
    view.Object().SetActive(!_filteredUser || *_filteredUser == data->UserId);
    _massages.push_back({data, view});
}

RectTransform* MobileChatView::TryGetMessageRect(const Message& data) const {
    const auto found = std::ranges::find(_massages, data, &ShownMessage::data);
    return found == _massages.end() || !found->view ? nullptr : found->view->Object().Rect();
}

void MobileChatView::RemoveMessagesFromUser(int32_t userId) {
    // The predicate also destroys the view. That works because erase_if asks it exactly once per
    // entry.
    std::erase_if(_massages, [&](const ShownMessage& shown) {
        if (shown.data->UserId != userId) return false;
        if (shown.view) shown.view->DestroyView();
        return true;
    });
}

void MobileChatView::ChangeMessagesTheme(const std::string& theme) {
    for (const ShownMessage& shown : _massages) {
        if (shown.view) shown.view->UpdateTheme(theme);
    }
}

void MobileChatView::FilterUser(int32_t userId) {
    _filteredUser = userId;
    _filterActiveGroup->SetActive(true);
    // Name and colour come from the writer's message that was added last, since each match
    // overwrites the one before.
    for (const auto& [data, view] : _massages) {
        const bool isWanted = data->UserId == userId;
        if (!view) continue;
        view->Object().SetActive(isWanted);
        if (!isWanted) continue;
        _filteredUserNameText->SetText(data->UserName);
        _filteredUserNameText->SetColor(view->MessageColor);
    }
}

void MobileChatView::UnFilterUser() {
    _filteredUser.reset();
    _filterActiveGroup->SetActive(false);
    for (const ShownMessage& shown : _massages) {
        if (shown.view) shown.view->Object().SetActive(true);
    }
}

}  // namespace vantrel
