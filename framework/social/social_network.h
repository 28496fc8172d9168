#pragma once

#include "engine/base/ref.h"
#include "framework/social/social_sdk.h"

namespace vantrel {

class HttpClient;
struct HttpReply;

/// Talks to a network over HTTP. The login is the OAuth device flow: the game gets a code and the address of
/// a page; the player answers on that page, not to the game, and the code then gives the token.
class SocialNetwork : public ISocialSdk, public Tracked {
public:
    /// Shows a page of the network. `who` are the people that it is about.
    using ShowPage = std::function<void(const std::string& page, const std::string& who,
                                        std::function<void(bool isWilling)> onAnswer)>;

    /// Goes on a moment later.
    using Pause = std::function<void(std::function<void()> goOn)>;

    SocialNetwork(HttpClient& http, ShowPage showPage, Pause pause)
        : _http(http), _showPage(std::move(showPage)), _pause(std::move(pause)) {}

    void Initialize(const std::string& address, const std::string& appId, Done onComplete) override;
    void Login(const std::vector<std::string>& permissions, OnAccess onComplete) override;
    void Refresh(const std::string& token, OnAccess onComplete) override;
    void Get(const std::string& path, const std::string& token, OnAnswer onAnswer) override;
    void Ask(const std::string& page, const Value& about, const std::string& token,
             OnAnswer onAnswer) override;

private:
    void Send(const std::string& method, const std::string& url, const Value& body, const std::string& token,
              OnAnswer onAnswer);
    void OpenPage(const std::string& name, const std::string& path, const Value& about,
                  const std::string& token, const OnAnswer& onAnswer);
    /// Asks the network what the player has answered. When that is nothing yet, they are shown the page.
    void Follow(const std::string& name, const Value& page, const OnAnswer& onAnswer);
    /// Polls the network, at most so many times, until it has noted a "yes", which may take it a while.
    void PollStatus(const Value& page, int times, const OnAnswer& onAnswer);
    void AskStatus(const Value& page, OnAnswer onAnswer);
    void Identify(const ResultOf<Value>& answer, const OnAccess& onComplete);

    HttpClient& _http;
    const ShowPage _showPage;
    const Pause _pause;
    std::string _address, _appId;
};

}  // namespace vantrel
