#include "framework/chat/base_chat_view.h"

#include <utility>

#include "framework/core/running_services.h"
#include "framework/platform/device_service.h"

namespace vantrel {

namespace {

bool IsFullScreenPlatform() {
    const auto* device = RunningServices::Find<DeviceService>();
    return !device || device->CurrentPlatform() != PlatformType::WebGL;
}

}  // namespace

void BaseChatView::OnCreate() {
    _sendClicks = _sendBtn->AddListener([this] { OnSendBtnClicked(); });
}

void BaseChatView::Initialize(const EmojiAsset& spriteAsset,
                              std::function<void(const std::string&)> onSendMessage) {
    _inputText->SetSprites(spriteAsset);
    _onSendMessage = std::move(onSendMessage);
    if (!IsFullScreenPlatform()) return;
    _fullScreenChatView->Init([this](const std::string& input) { OnMobileSendBtnClicked(input); },
                              spriteAsset);
    _drafts =
        _fullScreenChatView->OnHidden.Add([this](const std::string& draft) { _inputField->SetText(draft); });
}

void BaseChatView::OnUpdate() {
    const bool isEditing = _inputField->IsEditing(), wasEditing = std::exchange(_wasEditing, isEditing);
    if (isEditing && !wasEditing && IsFullScreenPlatform()) _fullScreenChatView->Show(_inputField->Text());
}

void BaseChatView::OnSendBtnClicked() {
    if (_onSendMessage) _onSendMessage(_inputField->Text());
    _inputField->SetText("");
}

void BaseChatView::OnMobileSendBtnClicked(const std::string& input) {
    if (_onSendMessage) _onSendMessage(input);
}

void BaseChatView::OnDestroy() {
    _sendClicks.End();
    if (_fullScreenChatView && _fullScreenChatView->IsShown()) _fullScreenChatView->DestroyView();
    BaseView::OnDestroy();
}

}  // namespace vantrel
