#include "framework/social/social_network.h"

#include "engine/net/http_client.h"
#include "engine/records/json.h"

namespace vantrel {

namespace {

std::string TextOf(const Value& map, std::string_view key) {
    const Value* text = map.Find(key);
    return std::string(text ? text->Text() : "");
}

ResultOf<Value> AnswerIn(const HttpReply& reply) {
    if (reply.end != HttpEnd::Finished)
        return ResultOf<Value>::Failure("The network can't be reached: " + reply.error);
    Value answer;
    std::string fault;
    const bool isReadable = FromJson(reply.body, answer, &fault);
    if (const Value* error = answer.Find("error")) {
        const Value* code = error->Find("code");
        return ResultOf<Value>::Failure(TextOf(*error, "message"),
                                        code ? static_cast<int>(code->Number()) : reply.status);
    }
    if (reply.status != 200)
        return ResultOf<Value>::Failure("The network answers " + std::to_string(reply.status), reply.status);
    if (!isReadable) return ResultOf<Value>::Failure("Invalid response from the network: " + fault);
    return ResultOf<Value>(std::move(answer));
}

bool IsPending(const ResultOf<Value>& answer) { return TextOf(answer.Data, "status") == "pending"; }

ResultOf<Value> Refusal() {
    ResultOf<Value> refusal;
    refusal.SetCanceled("");
    return refusal;
}

}  // namespace

void SocialNetwork::Send(const std::string& method, const std::string& url, const Value& body,
                         const std::string& token, OnAnswer onAnswer) {
    HttpRequest request{.method = method, .url = url, .headers = {}, .body = {}};
    if (method == "POST") {
        request.headers.emplace_back("Content-Type", "application/json");
        request.body = ToJson(body);
    }
    // Addresses end up in logs and histories; headers don't.
    if (!token.empty()) request.headers.emplace_back("Authorization", "Bearer " + token);
    _http.Send(std::move(request),
               [self = Ref<SocialNetwork>(this), onAnswer = std::move(onAnswer)](const HttpReply& reply) {
                   if (self) onAnswer(AnswerIn(reply));
               });
}

void SocialNetwork::Initialize(const std::string& address, const std::string& appId, Done onComplete) {
    _address = address;
    _appId = appId;
    Send("GET", _address + "/" + appId, {}, {},
         [onComplete](const ResultOf<Value>& answer) { Report(onComplete, answer); });
}

void SocialNetwork::Login(const std::vector<std::string>& permissions, OnAccess onComplete) {
    std::string scope;
    for (const std::string& permission : permissions) scope += (scope.empty() ? "" : ",") + permission;
    OpenPage("login", "/device/login", Value::Map{{"client_id", _appId}, {"scope", scope}}, {},
             [this, onComplete](const ResultOf<Value>& answer) { Identify(answer, onComplete); });
}

void SocialNetwork::Refresh(const std::string& token, OnAccess onComplete) {
    Send("POST", _address + "/oauth/access_token", Value::Map{{"client_id", _appId}}, token,
         [this, onComplete](const ResultOf<Value>& answer) { Identify(answer, onComplete); });
}

void SocialNetwork::Identify(const ResultOf<Value>& answer, const OnAccess& onComplete) {
    if (answer.Failed()) return onComplete(static_cast<const Result&>(answer));
    const std::string token = TextOf(answer.Data, "access_token");
    Get("/me?fields=id", token, [token, onComplete](const ResultOf<Value>& me) {
        SocialAccess access{TextOf(me.Data, "id"), token};
        if (me.Success() && (access.UserId.empty() || token.empty()))
            return onComplete(Result::Failure("The network does not say who has logged in"));
        onComplete(ResultOf<SocialAccess>(me, std::move(access)));
    });
}

void SocialNetwork::Get(const std::string& path, const std::string& token, OnAnswer onAnswer) {
    Send("GET", _address + path, {}, token, std::move(onAnswer));
}

void SocialNetwork::Ask(const std::string& page, const Value& about, const std::string& token,
                        OnAnswer onAnswer) {
    OpenPage(page, "/dialog/" + page, about, token, onAnswer);
}

void SocialNetwork::OpenPage(const std::string& name, const std::string& path, const Value& about,
                             const std::string& token, const OnAnswer& onAnswer) {
    Send("POST", _address + path, about, token, [this, name, onAnswer](const ResultOf<Value>& page) {
        if (page.Failed()) return onAnswer(page);
        Follow(name, page.Data, onAnswer);
    });
}

void SocialNetwork::AskStatus(const Value& page, OnAnswer onAnswer) {
    Send("POST", _address + "/device/login_status", Value::Map{{"code", TextOf(page, "code")}}, {},
         [onAnswer = std::move(onAnswer)](const ResultOf<Value>& answer) {
             onAnswer(TextOf(answer.Data, "status") == "cancelled" ? Refusal() : answer);
         });
}

void SocialNetwork::Follow(const std::string& name, const Value& page, const OnAnswer& onAnswer) {
    AskStatus(page, [this, name, page, onAnswer](const ResultOf<Value>& answer) {
        if (!IsPending(answer)) return onAnswer(answer);
        _showPage(name, TextOf(page, "who"), [self = Ref(this), page, onAnswer](bool isWilling) {
            if (!self) return;
            const auto sent = [self, page, isWilling, onAnswer](const ResultOf<Value>& told) {
                constexpr int mostPolls = 30;
                if (told.Failed()) return onAnswer(told);
                isWilling ? self->PollStatus(page, mostPolls, onAnswer) : onAnswer(Refusal());
            };
            self->Send("POST", TextOf(page, "verification_uri"), Value::Map{{"accept", isWilling}}, {}, sent);
        });
    });
}

void SocialNetwork::PollStatus(const Value& page, int times, const OnAnswer& onAnswer) {
    AskStatus(page, [this, page, times, onAnswer](const ResultOf<Value>& answer) {
        if (!IsPending(answer)) return onAnswer(answer);
        if (times <= 1) return onAnswer(ResultOf<Value>::Failure("Timeout: the network confirms no answer"));
        _pause([self = Ref(this), page, times, onAnswer] {
            if (self) self->PollStatus(page, times - 1, onAnswer);
        });
    });
}

}  // namespace vantrel
