#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/records/value.h"
#include "framework/core/result.h"

namespace vantrel {

/// The access token of somebody who has logged in, and who they are to the network.
struct SocialAccess {
    std::string UserId, Token;
};

/// What the game needs of a network of friends. Each call reports once, in a later frame, and never when this
/// object has gone. Who says no gives a canceled result.
class ISocialSdk {
public:
    using OnAccess = std::function<void(const ResultOf<SocialAccess>&)>;
    using OnAnswer = std::function<void(const ResultOf<Value>&)>;

    /// The error of a token that has ended, or that the network never gave.
    static constexpr int InvalidToken = 190;

    virtual ~ISocialSdk() = default;

    /// Starts the network, before everything else. The token will travel to that address.
    virtual void Initialize(const std::string& address, const std::string& appId, Done onComplete) = 0;
    virtual void Login(const std::vector<std::string>& permissions, OnAccess onComplete) = 0;
    /// Asks for a newer token; this one stays good until its end.
    virtual void Refresh(const std::string& token, OnAccess onComplete) = 0;
    virtual void Get(const std::string& path, const std::string& token, OnAnswer onAnswer) = 0;
    /// Lets the player decide on one of the network's own pages: "share", "apprequests" or "pay".
    virtual void Ask(const std::string& page, const Value& about, const std::string& token,
                     OnAnswer onAnswer) = 0;
};

}  // namespace vantrel
