#include "framework/chat/base_chat_controller.h"

#include "engine/input/input.h"
#include "engine/input/keys.h"
#include "engine/scene/scene.h"
#include "framework/chat/chat_service.h"
#include "framework/core/debugger.h"
#include "framework/flow/mono_service.h"

namespace vantrel {

void BaseChatController::OnViewLoaded() {
    CreateOperationQueue()
        ->Then("BaseChatController: LoadEmoji", [this](Done done) { LoadEmoji(std::move(done)); })
        ->Finally([this](const Result&) { StartChat(); })
        ->Run("chat initialization");
}

void BaseChatController::LoadEmoji(Done done) {
    auto* chats = View()->EmojiAssetName().empty() ? nullptr : GetService<IChatService>();
    if (!chats) return Report(done);
    chats->LoadEmojiAsset(View()->EmojiAssetName(),
                          WhileAlive([this, done](const ResultOf<EmojiAsset>& result) {
                              if (result.Success())
                                  _emojiAsset = result.Data;
                              else
                                  Debugger::LogError("[Chat] there are no emoji", result.ToString());
                              Report(done);
                          }));
}

void BaseChatController::StartChat() {
    if (!View()) return;
    // Late, so that what was typed in the same frame is in the field already.
    if (auto* mono = GetService<MonoService>())
        _keyCheck = mono->OnLateUpdate.Add([this](float) { CheckKeys(); });
    View()->Initialize(_emojiAsset, [this](const std::string& message) { OnSendBtnClicked(message); });
    InitRoomChat(_emojiAsset);
}

void BaseChatController::CheckKeys() const {
    if (!View() || View()->Engine().input->EnteredText().find(Keys::Enter) == std::string::npos) return;
    // The full-screen chat sends by itself.
    const MobileChatView* fullScreen = View()->FullScreenChat();
    if (!fullScreen || !fullScreen->IsShown()) View()->OnSendBtnClicked();
}

}  // namespace vantrel
