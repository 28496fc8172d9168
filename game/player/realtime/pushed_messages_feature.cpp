#include "game/player/realtime/pushed_messages_feature.h"

#include "framework/core/debugger.h"
#include "framework/net/http_service.h"
#include "framework/popups/popup_service.h"
#include "game/ground/states/state_ids.h"
#include "game/player/login/login_service.h"
#include "game/player/realtime/ably_service.h"
#include "game/player/realtime/fb_notification_popup.h"

namespace vantrel {

void PushedMessagesFeature::Initialize() {
    PopupOptions inLobby;
    inLobby.AllowedStates = {StateId::Lobby};
    GetService<PopupService>()->OptionsLibrary.SetPopupSettings<FBNotificationPopupView>(std::move(inLobby));
    auto* login = GetService<LoginService>();
    Listen(login->OnLoginComplete, [this, login](const Result& result) {
        if (result.Failed()) return;
        auto* realtime = GetService<AblyService>();
        _messages = realtime->SubscribeToChannel("user:" + login->LoginData().userId + ":messages", "push",
                                                 [this, realtime](const AblyService::Message& news) {
                                                     PushedMessage message;
                                                     if (realtime->TryParseMessageData(news, message))
                                                         return Show(message);
                                                     Debugger::LogError("Pushed message parse error");
                                                 });
    });
}

void PushedMessagesFeature::Show(const PushedMessage& message) const {
    GetService<PopupService>()->ShowNew<FBNotificationPopupController>(PopupDisplayMode::Regular,
                                                                       message.title, message.text);
}

std::vector<TesterCommand> PushedMessagesFeature::Commands() {
    return {{"push", "the game's own server pushes a message: a title, then \": \" and a text",
             [this](const std::string& words) {
                 const size_t end = std::min(words.find(": "), words.size());
                 const auto* login = GetService<LoginService>();
                 GetService<HTTPService>()->Post<PushedMessage, Value>(
                     login->MailboxUrl() + "push",
                     {words.substr(0, end), end < words.size() ? words.substr(end + 2) : ""},
                     [](const APIResponse<Value>&) {}, login->SignedOptions());
             }}};
}

}  // namespace vantrel
